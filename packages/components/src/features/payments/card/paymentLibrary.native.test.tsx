import {Platform} from 'react-native'
import type {PaymentError} from './PaymentSdk'
import {paymentSdk} from './paymentLibrary.native'

const mockConfirm = jest.fn()
const mockPresent = jest.fn()
const mockRetrieve = jest.fn()
jest.mock('@stripe/stripe-react-native', () => ({
  confirmPayment: () => mockConfirm(),
  initPaymentSheet: async () => ({}),
  PaymentSheet: {CaptureMethod: {}},
  presentPaymentSheet: () => mockPresent(),
  retrievePaymentIntent: () => mockRetrieve(),
}))

const failed: PaymentError = {code: 'Failed', message: 'No'}
const unconfirmed = {code: 'payment_intent_authentication_failure', type: 'invalid_request_error'}

it.each([
  [
    'the bank declined',
    failed,
    {paymentIntent: {lastPaymentError: unconfirmed}},
    {code: 'Failed', stripeErrorCode: unconfirmed.code, type: unconfirmed.type},
  ],
  [
    'the user closed the bank’s page',
    {...failed, stripeErrorCode: unconfirmed.code, type: unconfirmed.type},
    {},
    {code: 'Canceled'},
  ],
  ['the connection failed', failed, {error: failed}, failed],
])('on iOS, reports that %s', async (_, error, retrieved, reported) => {
  mockConfirm.mockResolvedValue({error})
  mockRetrieve.mockResolvedValue(retrieved)
  const result = await paymentSdk().confirmPayment('pi', 'card')
  expect(result.error).toMatchObject(reported)
})

it.each([
  ['the bank has approved', {paymentIntent: {status: 'RequiresCapture'}}, undefined],
  ['the bank still waits', {paymentIntent: {status: 'RequiresAction'}}, 'Canceled'],
  ['the connection failed', {error: failed}, 'Failed'],
])('after Android has closed the bank’s page, reports that %s', async (_, retrieved, code) => {
  jest.replaceProperty(Platform, 'OS', 'android')
  mockConfirm.mockResolvedValue({error: failed})
  mockRetrieve.mockResolvedValue(retrieved)
  const result = await paymentSdk().confirmPayment('pi', 'card')
  expect(result.error?.code).toBe(code)
})

it.each([
  ['paid', 'Succeeded', undefined],
  ['not paid yet', 'RequiresPaymentMethod', 'Canceled'],
])('after Android has closed the payment sheet, reports it as %s', async (_, status, code) => {
  jest.replaceProperty(Platform, 'OS', 'android')
  mockPresent.mockResolvedValue({
    error: {...failed, message: 'Failed to retrieve a PaymentSheetResult.'},
  })
  mockRetrieve.mockResolvedValue({paymentIntent: {status}})
  const sheet = {customerEphemeralKeySecret: '', customerId: '', returnUrl: ''}
  await paymentSdk().preparePaymentSheet({...sheet, clientSecret: 'pi', kind: 'payment'})
  const result = await paymentSdk().presentPaymentSheet()
  expect(result.error?.code).toBe(code)
})
