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

const closedPage = {...failed, message: 'Failed to get PaymentSheetResult from Intent'}

it.each([
  ['the bank has approved', closedPage, {paymentIntent: {status: 'RequiresCapture'}}, undefined],
  ['the bank still waits', closedPage, {paymentIntent: {status: 'RequiresAction'}}, 'Canceled'],
  ['the result is unknown', closedPage, {error: failed}, 'Canceled'],
  ['the connection failed', failed, {error: failed}, 'Failed'],
])('after the bank’s page on Android, reports that %s', async (_, error, retrieved, code) => {
  jest.replaceProperty(Platform, 'OS', 'android')
  mockConfirm.mockResolvedValue({error})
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
