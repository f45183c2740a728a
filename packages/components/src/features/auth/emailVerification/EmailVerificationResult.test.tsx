import {combineReducers, configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Portal} from 'react-native-paper'
import {SafeAreaInsetsContext} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {UserEventsReducer} from '@/model/analytics/userEventsSlice'
import {
  SignedInAction,
  SignedOutAction,
  SigningOutAction,
  UpdateAuthProvider,
  UserInitiatedSignOutAction,
} from '@/model/auth/authActions'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {AuthReducer} from '@/model/auth/authSlice'
import {
  SignInWithEmailLinkOpened,
  SignInWithEmailStarted,
} from '@/model/auth/emailVerification/emailVerificationActions'
import {EmailVerificationReducer} from '@/model/auth/emailVerification/emailVerificationSlice'
import {LoginService} from '@/model/auth/LoginService'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {UserSettingsReducer} from '@/model/auth/settings/userSettingsSlice'
import {signInWithEmailLink} from '@/model/data/firebaseClients'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {EmailVerificationResult} from './EmailVerificationResult'

jest.mock('@/model/data/firebaseClients', () => ({
  isEmailSignInLink: async () => true,
  signInWithEmailLink: jest.fn(),
}))
jest.mock('@/model/data/FirebaseAuth')
jest.mock('@/model/data/calls/FirebaseFunctionsCallable')

const startAttempt = async (activeUserId = '', isNewLogin = false) => {
  const actions: string[] = []
  const reducer = combineReducers({
    auth: AuthReducer,
    emailVerification: EmailVerificationReducer,
    userEvents: UserEventsReducer,
    userSettings: UserSettingsReducer,
  })
  const store = configureStore({
    reducer: (state: ReturnType<typeof reducer> | undefined, action: UnknownAction) => {
      actions.push(action.type)
      return reducer(state, action)
    },
  })
  if (activeUserId) {
    store.dispatch(SignedInAction(activeUserId))
    store.dispatch(UserSettingsChanged({}))
    const login = {authEmail: 'old@b.example', authPhoneNumber: '', authProvider: 'password'}
    store.dispatch(UpdateAuthProvider(login))
  }
  const attempt = {
    email: 'a@b.example',
    fullName: '',
    isNewLogin,
    secret: 's',
    userId: activeUserId,
  }
  store.dispatch(SignInWithEmailStarted(attempt))
  await render(
    <Provider store={store}>
      <SafeAreaInsetsContext value={{bottom: 0, left: 0, right: 0, top: 0}}>
        <Portal.Host>
          <SnackbarProvider>
            <EmailVerificationResult />
          </SnackbarProvider>
        </Portal.Host>
      </SafeAreaInsetsContext>
    </Provider>,
  )
  const code = await screen.findByPlaceholderText('e.g. 123456')
  return {actions, code, store}
}

it('signs out after a canceled sign-in, even if its response arrives late', async () => {
  jest.spyOn(AuthFirebase, 'SignInLinkFromVerificationCode').mockResolvedValue('https://link')
  let answer = (_user: object) => {}
  jest
    .mocked(signInWithEmailLink)
    .mockReturnValue(new Promise(resolve => (answer = user => resolve({user} as never))))
  const {actions, code} = await startAttempt()
  await fireEvent.changeText(code, '123456')
  await fireEvent.press(screen.getByText('Next'))
  await fireEvent.press(await screen.findByText('Cancel'))
  expect(actions).not.toContain(UserInitiatedSignOutAction.type)
  await act(async () => answer({uid: 'u1'}))
  expect(actions).toContain(UserInitiatedSignOutAction.type)
})

it('keeps the user signed in if the connection is lost right after the sign-in', async () => {
  jest.spyOn(AuthFirebase, 'SignInLinkFromVerificationCode').mockResolvedValue('https://link')
  jest.mocked(signInWithEmailLink).mockResolvedValue({user: {uid: 'u1'}} as never)
  const failure = Object.assign(new Error('lost'), {code: 'unavailable'})
  jest.spyOn(AuthFirebase, 'VerifiedWithVerificationCode').mockRejectedValue(failure)
  const {actions, code, store} = await startAttempt()
  await fireEvent.changeText(code, '123456')
  await fireEvent.press(screen.getByText('Next'))
  await act(async () => store.dispatch(SignedInAction('u1')))
  expect(store.getState().emailVerification.emailBeingVerified).toBe('')
  expect(actions).not.toContain(UserInitiatedSignOutAction.type)
})

it('keeps the user signed in if the connection is lost right after a sign-in by link', async () => {
  jest.mocked(signInWithEmailLink).mockResolvedValue({user: {uid: 'u1'}} as never)
  const failure = Object.assign(new Error('lost'), {code: 'unavailable'})
  jest.spyOn(AuthFirebase, 'VerifyEmailDomain').mockRejectedValue(failure)
  const {store} = await startAttempt()
  await act(async () => store.dispatch(SignInWithEmailLinkOpened('https://link')))
  await act(async () => store.dispatch(SignedInAction('u1')))
  expect(store.getState().emailVerification.emailBeingVerified).toBe('')
})

it('closes the code entry after a sign-in in another tab', async () => {
  const {actions, store} = await startAttempt()
  await act(async () => store.dispatch(SignedInAction('u1')))
  expect(screen.queryByPlaceholderText('e.g. 123456')).toBeNull()
  expect(actions).not.toContain(UserInitiatedSignOutAction.type)
  // The page was reloaded after the sign-in, but before the code entry had closed.
  const attempt = {email: 'a@b.example', fullName: '', secret: 's2'}
  await act(async () => store.dispatch(SignInWithEmailStarted(attempt)))
  expect(store.getState().emailVerification.emailBeingVerified).toBe('')
})

it('tells a signed-in user that they can retry their action', async () => {
  jest.spyOn(AuthFirebase, 'SignInLinkFromVerificationCode').mockResolvedValue('https://link')
  jest.spyOn(AuthFirebase, 'VerifiedWithVerificationCode').mockResolvedValue([])
  const {code} = await startAttempt('u1')
  await fireEvent.changeText(code, '123456')
  await fireEvent.press(screen.getByText('Next'))
  expect(await screen.findByText(/email address is confirmed/)).toBeTruthy()
})

it('shows the new sign-in method and the removed ones, even if the user canceled too late', async () => {
  jest.spyOn(AuthFirebase, 'SignInLinkFromVerificationCode').mockResolvedValue('https://link')
  jest.spyOn(LoginService, 'handleNewSignInAddress').mockReturnValue(async () => {})
  let answer = (_closedLogins: string[]) => {}
  jest
    .spyOn(AuthFirebase, 'VerifiedWithVerificationCode')
    .mockReturnValue(new Promise(resolve => (answer = resolve)))
  const {code} = await startAttempt('u1', true)
  await fireEvent.changeText(code, '123456')
  await fireEvent.press(screen.getByText('Next'))
  await fireEvent.press(await screen.findByText('Cancel'))
  await act(async () => answer(['Google']))
  const text =
    'You now sign in with a@b.example. Google under old@b.example no longer opens your account.'
  expect(await screen.findByText(text)).toBeTruthy()
})

it('closes the code entry if the sign-in address has already changed, as after a restart', async () => {
  jest.spyOn(LoginService, 'handleNewSignInAddress').mockReturnValue(async () => {})
  let answer = (_: string) => {}
  jest
    .spyOn(LoginService, 'getSignInAddress')
    .mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  const {store} = await startAttempt('u1', true)
  await act(async () => answer('a@b.example'))
  expect(await screen.findByText('You now sign in with a@b.example.')).toBeTruthy()
  expect(store.getState().emailVerification.emailBeingVerified).toBe('')
})

it('discards the code entry when the user signs out', async () => {
  const {store} = await startAttempt('u1')
  await act(async () => {
    store.dispatch(SigningOutAction())
    store.dispatch(SignedOutAction(''))
  })
  expect(screen.queryByPlaceholderText('e.g. 123456')).toBeNull()
  await act(async () => store.dispatch(SignedInAction('u1')))
  expect(screen.queryByPlaceholderText('e.g. 123456')).toBeNull()
})

it.each([
  ['says that an address is in use by another account', 'already-exists', /Another account/],
  ['keeps the code if there is no connection', 'unavailable', /check your internet connection/],
])('%s', async (_, code, expectedText) => {
  jest.spyOn(AuthFirebase, 'SignInLinkFromVerificationCode').mockResolvedValue('https://link')
  const failure = Object.assign(new Error('refused'), {code})
  jest.spyOn(AuthFirebase, 'VerifiedWithVerificationCode').mockRejectedValue(failure)
  const {code: field} = await startAttempt('u1')
  await fireEvent.changeText(field, '123456')
  await fireEvent.press(screen.getByText('Next'))
  expect(await screen.findByText(expectedText)).toBeTruthy()
})
