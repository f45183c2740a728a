/*
 * Tests the two request hooks behind the phone forms, one for requesting a code and one for
 * checking it. A mocked adapter stands for the verification service, and the backend call is
 * mocked as well. The tests cover which error each failure leads to, what the request functions
 * resolve to, and a response that comes after the timeout.
 */
import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import type {VerificationResult} from '@/model/auth/phoneVerification/VerificationAdapter'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {createQueryClient} from '@/model/data/calls/queryClient'
import type {User} from '@/model/data/firebaseClients'
import {usePhoneNumberCodeValidationRequest} from './usePhoneNumberCodeValidationRequest'
import {usePhoneNumberConfirmationCodeRequest} from './usePhoneNumberConfirmationCodeRequest'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
const call = jest.mocked(FirebaseFunctionsCallable)
// Set once for the whole file: `mockClear` in `beforeEach` forgets the calls but keeps this
// response. The adapter's mocks are reset instead, so each test has to set its own.
call.mockResolvedValue({data: null})

const verificationAdapter = {generateVerificationId: jest.fn(), verifyCode: jest.fn()}
/**
 * An error with a `code` property, as the hooks expect it. Without an argument the code is
 * undefined, like that of an unexpected error.
 */
const failure = (code?: string) => Object.assign(new Error('refused'), {code})
/**
 * Creates a new client for each rendered hook, so that no request state passes from one test to
 * the next.
 */
const wrapper = ({children}: {children: ReactNode}) => (
  <QueryClientProvider client={createQueryClient()}>{children}</QueryClientProvider>
)

beforeEach(() => {
  call.mockClear()
  verificationAdapter.generateVerificationId.mockReset()
  verificationAdapter.verifyCode.mockReset()
})

describe('requesting a code', () => {
  const open = () =>
    renderHook(() => usePhoneNumberConfirmationCodeRequest({context: 'test', verificationAdapter}))

  it('requests a code for the international number', async () => {
    verificationAdapter.generateVerificationId.mockResolvedValue({
      state: 'sent',
      verificationId: 'id',
    })
    const {result} = await open()
    await act(() => result.current.requestVerificationId({country: 'FR', phoneNumber: '612345678'}))
    // The calling code of France, 33, goes in front of the national number. Only the first
    // argument is compared.
    expect(verificationAdapter.generateVerificationId.mock.lastCall?.[0]).toBe('+33612345678')
    expect(result.current).toMatchObject({error: '', loading: false, verificationId: 'id'})
  })

  // The first two rows reject without a code, so their messages depend on the country and the
  // empty number. The others depend on the error code, and `internal` gets the general message.
  it.each([
    ['_OTHER_', '1', undefined, 'Unfortunately, your country is not yet supported'],
    ['US', '', undefined, 'Phone number required'],
    ['US', '1', 'auth/invalid-phone-number', 'Invalid phone number'],
    [
      'US',
      '1',
      'auth/user-not-found',
      'No account matching the phone number entered could be found.',
    ],
    ['US', '1', 'internal', 'There was an error sending your code. Try again later.'],
  ])(
    'in %s, rejecting "%s" with %s shows an error message',
    async (country, phoneNumber, code, text) => {
      verificationAdapter.generateVerificationId.mockRejectedValue(failure(code))
      const {result} = await open()
      await act(async () => {
        // Failures resolve to null instead of rejecting, so callers can simply test the id.
        expect(await result.current.requestVerificationId({country, phoneNumber})).toBeNull()
      })
      expect(result.current).toMatchObject({error: text, loading: false})
    },
  )
})

describe('checking a code', () => {
  // The cast allows a user with just the two fields that matter here.
  const accepted: VerificationResult = {
    isNewUser: true,
    user: {phoneNumber: '+12025550101', uid: 'ada'} as User,
  }
  const onSuccess = jest.fn()
  // The short timeout lets the test of a late response run without fake timers.
  const open = () =>
    renderHook(
      () =>
        usePhoneNumberCodeValidationRequest({
          context: 'test',
          onSuccess,
          timeoutMs: 20,
          verificationAdapter,
        }),
      {wrapper},
    )
  beforeEach(() => onSuccess.mockClear())

  // Known errors have a message. Unknown ones have an empty message and `isUnknown` set, on which
  // the code form offers the support chat.
  it.each([
    ['12345', undefined, false, 'Invalid code'],
    ['123456', 'auth/invalid-verification-code', false, 'Invalid code'],
    ['123456', 'auth/provider-already-linked', false, "You've already registered a phone number"],
    ['123456', 'auth/code-expired', false, 'Invalid code'],
    [
      '123456',
      'auth/network-request-failed',
      false,
      'Please try again when your connection improves. Or, contact Zorvi Support.',
    ],
    ['123456', 'auth/internal-error', true, ''],
    ['123456', undefined, true, ''],
  ])('shows an error when %s is rejected with %s', async (code, errorCode, isUnknown, message) => {
    verificationAdapter.verifyCode.mockRejectedValue(failure(errorCode))
    const {result} = await open()
    await act(async () => {
      expect(await result.current.requestConfirmation({code, verificationId: 'id'})).toBe(false)
    })
    expect(result.current).toMatchObject({error: {isUnknown, message}, loading: false})
    // Five digits are rejected before the adapter is called; six lead to exactly one call, so
    // nothing is retried.
    expect(verificationAdapter.verifyCode).toHaveBeenCalledTimes(code.length === 6 ? 1 : 0)
    expect(onSuccess).not.toHaveBeenCalled()
  })

  it('accepts a response that arrives after the timeout', async () => {
    // Replaced by the promise's `resolve` as soon as the promise is created, which lets the test
    // decide when the service answers.
    let answer = (_: VerificationResult) => {}
    verificationAdapter.verifyCode.mockReturnValue(
      new Promise<VerificationResult>(resolve => {
        answer = resolve
      }),
    )
    const {result, unmount} = await open()
    // Resolves through the timeout of 20 ms, while the adapter's promise is still pending.
    await act(() => result.current.requestConfirmation({code: '123456', verificationId: 'id'}))
    expect(result.current.error?.message).toMatch('connection improves')
    // Unmounting first shows that a late success is still handled when the form has gone.
    await unmount()

    answer(accepted)
    await waitFor(() => expect(onSuccess).toHaveBeenCalledWith(accepted))
    // The accepted number must also reach the backend, as part of the user settings.
    expect(call.mock.lastCall?.[0]).toMatchObject({
      name: 'api-update',
      payload: {phoneNumber: '+12025550101', type: 'userSettings'},
    })
  })
})
