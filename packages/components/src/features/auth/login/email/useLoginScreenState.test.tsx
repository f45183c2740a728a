import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {AuthReducer} from '@/model/auth/authSlice'
import {
  SignInWithEmailReset,
  SignInWithEmailStarted,
} from '@/model/auth/emailVerification/emailVerificationActions'
import {EmailVerificationReducer} from '@/model/auth/emailVerification/emailVerificationSlice'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {signOut} from '@/model/data/firebaseClients'
import {startTestBackEnd} from '@/model/data/testBackEnd'
import {batchNotifications} from '@/model/store/batchNotifications'
import {LoginState} from './loginState'
import {useLoginScreenState} from './useLoginScreenState'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  const {accounts} = backEnd.world
  const google = {providerId: 'google.com', rawId: '1'}
  const apple = {providerId: 'apple.com', rawId: '2'}
  accounts.add({email: 'google@example.com', identities: [apple, google]})
  accounts.add({email: 'apple@example.com', identities: [apple]})
  accounts.add({email: 'blank@example.com', plainPassword: ' with blanks '})
})
afterAll(() => backEnd.stop())
afterEach(async () => {
  backEnd.world.faults.clear()
  await signOut(FirebaseAuth())
})

const open = async () => {
  const onSuccess = jest.fn()
  const store = configureStore({
    // As in the app, components learn of changes with a delay.
    enhancers: getDefaultEnhancers => getDefaultEnhancers().concat(batchNotifications),
    reducer: combineReducers({auth: AuthReducer, emailVerification: EmailVerificationReducer}),
  })
  const {result, unmount} = await renderHook(
    () => useLoginScreenState({context: 'test', onSuccess}),
    {wrapper: ({children}) => <Provider store={store}>{children}</Provider>},
  )
  return {onSuccess, result, store, unmount}
}
const waitForStore = () => act(() => new Promise(resolve => setTimeout(resolve, 50)))

it.each<[string, keyof typeof LoginState]>([
  ['leader@example', 'EMAIL_ERROR'],
  ['nobody@example.com', 'ERROR_OTHER'],
  ['leader@example.com', 'PASSWORD_REQUIRED'],
  ['google@example.com', 'ERROR_USE_GOOGLE'],
  ['apple@example.com', 'ERROR_USE_APPLE'],
  ['member@example.com', 'EMAIL_LINK_SENT'],
])('submitting %s results in %s', async (email, expected) => {
  const {result} = await open()
  await act(() => result.current.onSubmitEmail(email))
  expect(result.current.state).toBe(LoginState[expected])
})

it.each<[string, keyof typeof LoginState]>([
  ['internal', 'EMAIL_ERROR'],
  ['resource-exhausted', 'ERROR_DISABLED'],
])('a code email refused with %s results in %s', async (code, expected) => {
  backEnd.world.faults.set('sendSignInCodeEmail', {code, delay: 50})
  const {result} = await open()
  await act(() => result.current.onSubmitEmail('member@example.com'))
  await waitForStore()
  expect(result.current.state).toBe(LoginState[expected])
})

it.each(['goes back', 'closes the form'])(
  'sends no code if the user %s while signing in anonymously',
  async leaving => {
    backEnd.world.faults.set('signUp', {code: '', delay: 200})
    const {result, store, unmount} = await open()
    let submitted: Promise<void> | undefined
    await act(async () => {
      submitted = result.current.onSubmitEmail('member@example.com')
      await new Promise(resolve => setTimeout(resolve, 100))
    })
    if (leaving === 'goes back') await act(async () => result.current.onReset())
    else await unmount()
    await submitted
    expect(store.getState().emailVerification.emailBeingVerified).toBe('')
  },
)

it('shows the email field again after the code entry is closed', async () => {
  const {result, store} = await open()
  await act(() => result.current.onSubmitEmail('member@example.com'))
  await waitForStore()
  await act(async () => store.dispatch(SignInWithEmailReset()))
  await waitForStore()
  expect(result.current.state).toBe(LoginState.EMAIL_REQUIRED)
})

it('keeps the code entry open when the code email of an earlier attempt is refused', async () => {
  backEnd.world.faults.set('sendSignInCodeEmail', {code: 'resource-exhausted'})
  const {store} = await open()
  const email = 'member@example.com'
  await act(async () => {
    const refused = store.dispatch(AuthFirebase.SendSignInCodeEmail({build: 'test', email}))
    store.dispatch(SignInWithEmailStarted({email, fullName: '', secret: 'second'}))
    await expect(refused).rejects.toMatchObject({code: 'resource-exhausted'})
  })
  expect(store.getState().emailVerification.emailBeingVerified).toBe(email)
})

it.each<[string, string, string, keyof typeof LoginState]>([
  ['leader@example.com', 'sample-password', '', 'SUCCESS'],
  ['leader@example.com', ' sample-password ', '', 'SUCCESS'],
  ['blank@example.com', ' with blanks ', '', 'SUCCESS'],
  ['leader@example.com', 'wrong', '', 'PASSWORD_ERROR'],
  ['leader@example.com', '  ', '', 'PASSWORD_MISSING'],
  ['leader@example.com', 'any', 'TOO_MANY_ATTEMPTS_TRY_LATER', 'PASSWORD_TOO_MANY_ATTEMPTS'],
  ['leader@example.com', 'any', 'USER_DISABLED', 'ERROR_DISABLED'],
])(
  'signing in as %s with the password "%s" %s results in %s',
  async (email, password, fault, expected) => {
    if (fault) backEnd.world.faults.set('signInWithPassword', {code: fault})
    const {onSuccess, result} = await open()
    await act(() => result.current.onSubmitEmailPassword(email, password))
    expect(result.current.state).toBe(LoginState[expected])
    expect(onSuccess).toHaveBeenCalledTimes(expected === 'SUCCESS' ? 1 : 0)
  },
)
