import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import type {PaymentError, PaymentSdk, PaymentSheetOptions} from './PaymentSdk'
import {
  StripePaymentContextProvider,
  type StripePaymentState,
  useStripePaymentContext,
} from './StripePaymentContext'
import {useStripeSdk} from './useStripeSdk'

const mockOperation = jest.fn(async (_operation: string, ..._inputs: unknown[]) => ({}))
const mockSdk = new Proxy({} as PaymentSdk, {
  get:
    (_, operation: string) =>
    (...inputs: unknown[]) =>
      mockOperation(operation, ...inputs),
})
jest.mock('./paymentLibrary', () => ({paymentSdk: () => mockSdk}))

const failWith = (operation: string, error: Partial<PaymentError>) =>
  mockOperation.mockImplementation(async called =>
    called === operation ? {error: {message: 'No', ...error}} : {},
  )
beforeEach(() => {
  dispatchSnackbar.mockClear()
  mockOperation.mockReset().mockResolvedValue({})
})

const dispatchSnackbar = jest.fn()
const open = async (payment: Partial<StripePaymentState> = {}) => {
  const logger = new LoggingService()
  const logEvent = jest.spyOn(logger, 'logEvent')
  const state = {stripe: {user: {customerId: 'cus', paymentMethod: {id: 'saved'}}}}
  const store = configureStore({reducer: () => state})
  const wrapper = ({children}: {children: ReactNode}) => (
    <Provider store={store}>
      <LoggingContext value={logger}>
        <SnackbarDispatchContext value={dispatchSnackbar}>
          <StripePaymentContextProvider initialState={payment}>
            {children}
          </StripePaymentContextProvider>
        </SnackbarDispatchContext>
      </LoggingContext>
    </Provider>
  )
  const {result} = await renderHook(
    () => ({payment: useStripePaymentContext()[0], sdk: useStripeSdk()}),
    {wrapper},
  )
  return {events: () => logEvent.mock.calls.map(([event]) => event), result}
}

it.each([
  ['Stripe’s message for a failed payment', 'Failed', 'Your card has expired.'],
  ['general advice for other errors', 'Unknown', 'Double check your payment method and try again.'],
])('shows %s', async (_, code, text) => {
  const {events, result} = await open({paymentIntentClientSecret: 'pi', paymentMethodId: 'card'})
  failWith('confirmPayment', {code, localizedMessage: 'Your card has expired.'})
  await act(() => expect(result.current.sdk.confirmPayment()).rejects.toThrow('failed to complete'))
  expect(mockOperation).toHaveBeenCalledWith('confirmPayment', 'pi', 'card')
  expect(dispatchSnackbar).toHaveBeenCalledWith({
    payload: expect.objectContaining({autoDismissTimeoutMs: null, text}),
    type: 'show',
  })
  expect(events()).toEqual([AnalyticsEvent.PaymentSheet_Error])
})

it('confirmPayment with onDeclined returns false if the user cancels; without it, it throws', async () => {
  const {result} = await open({paymentIntentClientSecret: 'pi', paymentMethodId: 'card'})
  failWith('confirmPayment', {code: 'Canceled'})
  const onDeclined = jest.fn()
  expect(await result.current.sdk.confirmPayment(onDeclined)).toBe(false)
  expect(onDeclined).not.toHaveBeenCalled()
  expect(dispatchSnackbar).not.toHaveBeenCalled()
  await act(() => expect(result.current.sdk.confirmPayment()).rejects.toThrow('failed to complete'))
  expect(dispatchSnackbar).toHaveBeenCalledTimes(1)
})

it('names the link that closes the bank’s page on iOS', async () => {
  const {result} = await open()
  expect(await result.current.sdk.handleNextAction('pi')).toBe(true)
  const returnUrl = expect.stringMatching(/^[\w.-]+:\/\/stripe-redirect$/)
  expect(mockOperation).toHaveBeenCalledWith('handleNextAction', 'pi', returnUrl)
})

it('shows no message for developers when the user closes the bank’s page', async () => {
  const {result} = await open()
  failWith('handleNextAction', {code: 'Canceled', localizedMessage: 'Provide payment_method_data'})
  expect(await result.current.sdk.handleNextAction('pi')).toBe(false)
  const payload = {text: 'Double check your payment method and try again.'}
  expect(dispatchSnackbar).toHaveBeenCalledWith(
    expect.objectContaining({payload: expect.objectContaining(payload)}),
  )
})

it('shows no error when the user closes the sheet', async () => {
  const {events, result} = await open({paymentIntentClientSecret: 'pi'})
  failWith('presentPaymentSheet', {code: 'Canceled'})
  expect(await result.current.sdk.confirmPaymentWithPaymentSheet('ephemeral key')).toBe(false)
  expect(mockOperation).toHaveBeenCalledWith(
    'preparePaymentSheet',
    expect.objectContaining({
      clientSecret: 'pi',
      customerEphemeralKeySecret: 'ephemeral key',
      customerId: 'cus',
    }),
  )
  expect(events()).toEqual([AnalyticsEvent.PaymentSheet_Start, AnalyticsEvent.PaymentSheet_Cancel])
  expect(dispatchSnackbar).not.toHaveBeenCalled()
})

it.each([
  ['calls onDeclined for a declined card', 'Failed', 1],
  ['doesn’t call onDeclined when the user cancels', 'Canceled', 0],
])('%s', async (_, code, calls) => {
  const {result} = await open({setupIntentClientSecret: 'seti'})
  failWith('confirmSetup', {code})
  const onDeclined = jest.fn()
  expect(await result.current.sdk.confirmSetup(undefined, onDeclined)).toBe(false)
  expect(onDeclined).toHaveBeenCalledTimes(calls)
  expect(dispatchSnackbar).toHaveBeenCalledTimes(calls)
})

it('clears the payment’s secrets and rethrows if handling the chosen card fails', async () => {
  const {result} = await open({paymentIntentClientSecret: 'pi', setupIntentClientSecret: 'seti'})
  const handlePaymentMethod = jest.fn().mockRejectedValue(new Error('The event is full'))
  await result.current.sdk.initPaymentFlow({
    amount: 900,
    currencyCode: 'usd',
    handlePaymentMethod,
  })
  const options = mockOperation.mock.calls[0]?.[1] as PaymentSheetOptions
  if (options.kind !== 'choice') throw new Error('expected a sheet for choosing a card')
  await act(() => expect(options.onChoice({id: 'new'})).rejects.toThrow('full'))
  expect(handlePaymentMethod).toHaveBeenCalledWith({paymentMethod: {id: 'new'}})
  expect(result.current.payment).toMatchObject({
    paymentIntentClientSecret: '',
    setupIntentClientSecret: '',
  })
})
