import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {selectAuthState} from '@/model/auth/authSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {
  onAuthStateChanged,
  signInWithEmailAndPassword,
  signOut,
  startPhoneSignIn,
} from '@/model/data/firebaseClients'
import {startTestBackEnd} from '@/model/data/testBackEnd'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {SocialAuthContext} from '../social/SocialAuthContext'
import {LoginAndRegistrationForm} from './LoginAndRegistrationForm'

// Firebase phone sign-in needs a browser. The tests sign in with an email account instead.
jest.mock('@/model/data/firebaseClients', () => ({
  ...jest.requireActual<object>('@/model/data/firebaseClients'),
  startPhoneSignIn: jest.fn(),
}))

const queryClient = createQueryClient()
const createStore = () => configureStore({reducer: combineReducers(sharedRootReducerConfig())})
let store: ReturnType<typeof createStore>
let unsubscribe = () => {}
let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
const confirm = jest.fn(async (code: string) => {
  if (code !== '123456') {
    throw Object.assign(new Error('wrong'), {code: 'auth/invalid-verification-code'})
  }
  const email = `${Math.random()}@example.com`
  backEnd.world.accounts.add({email, plainPassword: 'password'})
  return signInWithEmailAndPassword(FirebaseAuth(), email, 'password')
})
jest.mocked(startPhoneSignIn).mockResolvedValue({confirm, verificationId: 'id'})

const socialAuth = {
  isAppleAuthSupported: () => false,
  signInWithApple: async () => null,
  signInWithGoogle: async () => {
    const email = 'gina@example.com'
    backEnd.world.accounts.add({email, plainPassword: 'password'})
    const {user} = await signInWithEmailAndPassword(FirebaseAuth(), email, 'password')
    return {
      isNewUser: true,
      profile: {},
      user: {
        displayName: 'Gina Example',
        email,
        emailVerified: true,
        isAnonymous: false,
        photoURL: '',
        uid: user.uid,
      },
    }
  },
}

beforeAll(async () => {
  // Responses of the back end arrive outside `act`.
  Reflect.set(globalThis, 'IS_REACT_ACT_ENVIRONMENT', false)
  backEnd = await startTestBackEnd()
})
afterAll(async () => {
  await backEnd.stop()
  // The back button dismisses the keyboard with a delay.
  await new Promise(resolve => setTimeout(resolve, 200))
})
beforeEach(() => confirm.mockClear())
afterEach(async () => {
  unsubscribe()
  clearQueryCache(queryClient)
  await signOut(FirebaseAuth())
})

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

const open = async (mode: 'login' | 'registration') => {
  const onComplete = jest.fn()
  store = createStore()
  unsubscribe = onAuthStateChanged(FirebaseAuth(), user => {
    if (!user) return
    store.dispatch(SignedInAction(user.uid))
    store.dispatch(UserSettingsFirebase.ListenForUserSettings(user.uid))
  })
  await render(
    <QueryClientProvider client={queryClient}>
      <Provider store={store}>
        <SafeAreaProvider initialMetrics={metrics}>
          <SocialAuthContext value={socialAuth}>
            <PaperProvider>
              <SnackbarProvider>
                <LoginAndRegistrationForm context="welcome" mode={mode} onComplete={onComplete} />
              </SnackbarProvider>
            </PaperProvider>
          </SocialAuthContext>
        </SafeAreaProvider>
      </Provider>
    </QueryClientProvider>,
  )
  return onComplete
}

const enter = (testID: string, text: string) =>
  fireEvent.changeText(screen.getByTestId(testID), text)
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID))
const enterCode = (code: string) => enter('Login_PhoneNumberVerificationCodeInput-0', code)
const readSettings = (userId: string) => backEnd.world.database.read(`userSettings/${userId}`)

const register = async () => {
  const onComplete = await open('registration')
  await enter('Registration_NameField', 'Ada Lovelace')
  await enter('Login_PhoneNumberInput', '2025550177')
  await press('Login_PhoneNumberContinueButton')
  await screen.findByText('Enter the 6 digit code sent to (202) 555-0177')
  return onComplete
}

it('submits a rejected code again after a digit is corrected, and registers the user', async () => {
  const onComplete = await register()
  await enterCode('123450')
  await screen.findByText(/Invalid code/)
  await enterCode('123450')
  expect(confirm).toHaveBeenCalledTimes(1)

  await enter('Login_PhoneNumberVerificationCodeInput-5', '6')
  await waitFor(() => expect(onComplete).toHaveBeenCalledTimes(1))
  expect(readSettings(onComplete.mock.lastCall?.[0])).toMatchObject({
    creationTimestamp: expect.any(Number),
    firstName: 'Ada',
    lastName: 'Lovelace',
  })
})

it('offers a retry if creating the settings record fails', async () => {
  const onComplete = await register()
  backEnd.world.deny([['userSettings']])
  await enterCode('123456')
  await screen.findByText(/check your internet connection/)
  expect(onComplete).not.toHaveBeenCalled()

  backEnd.world.deny([])
  await fireEvent.press(screen.getByText('Continue'))
  await waitFor(() => expect(onComplete).toHaveBeenCalledTimes(1))
  expect(readSettings(onComplete.mock.lastCall?.[0])).toMatchObject({firstName: 'Ada'})
})

it('registers a user whom the phone signs in automatically', async () => {
  const onComplete = await register()
  const email = 'reader@example.com'
  backEnd.world.accounts.add({email, phoneNumber: '+12025550177', plainPassword: 'password'})
  await signInWithEmailAndPassword(FirebaseAuth(), email, 'password')
  await waitFor(() => expect(onComplete).toHaveBeenCalledTimes(1))
  expect(readSettings(onComplete.mock.lastCall?.[0])).toMatchObject({firstName: 'Ada'})
  expect(confirm).not.toHaveBeenCalled()
})

it('requires a name before sending a code', async () => {
  await open('registration')
  await press('Login_PhoneNumberContinueButton')
  expect(await screen.findByText('Name is required.')).toBeOnTheScreen()
})

it('keeps the phone number when switching to sign-in, and its error until the country changes', async () => {
  await open('registration')
  await enter('Login_PhoneNumberInput', '2025550199')
  await press('Login_ToggleModeButton')
  expect(screen.queryByTestId('Registration_NameField')).toBeNull()
  jest.mocked(startPhoneSignIn).mockClear()
  await press('Login_PhoneNumberContinueButton')
  await screen.findByText(/No account matching/)
  expect(startPhoneSignIn).not.toHaveBeenCalled()

  await press('Login_PhoneNumberCountrySelectorToggle')
  await press('country-ca')
  await waitFor(() => expect(screen.queryByText(/No account matching/)).toBeNull())
})

it('signs in with a password, and goes back one step at a time', async () => {
  const onComplete = await open('login')
  await press('Login_OtherLoginOptionsSwitcher')
  await press('Login_ContinueWithEmail-welcome')
  await enter('Login_EmailInput', ' leader@example.com ')
  await press('Login_Next')
  await screen.findByTestId('Login_PasswordInput')
  await press('Login_Back')
  expect(screen.getByTestId('Login_EmailInput').props.value).toBe('leader@example.com')
  await act(() => new Promise(resolve => setTimeout(resolve, 1000)))
  await press('Login_Next')
  await fireEvent.changeText(await screen.findByTestId('Login_PasswordInput'), 'sample-password')
  await press('Login_LoginButton')
  await waitFor(() => expect(onComplete).toHaveBeenCalledWith('sample-leader'))
})

it('warns about another account if signing in with Google creates a new one', async () => {
  const onComplete = await open('login')
  await press('Login_OtherLoginOptionsSwitcher')
  await press('Login_ContinueWithGoogle-welcome')
  await waitFor(() => expect(onComplete).toHaveBeenCalled())
  expect(screen.getByText(/sign in the same way as before/)).toBeOnTheScreen()
})

it('allows signing out while the user’s data is loading', async () => {
  backEnd.world.deny([['userSettings']])
  const onComplete = await open('login')
  await press('Login_OtherLoginOptionsSwitcher')
  await press('Login_ContinueWithEmail-welcome')
  await enter('Login_EmailInput', 'leader@example.com')
  await press('Login_Next')
  await fireEvent.changeText(await screen.findByTestId('Login_PasswordInput'), 'sample-password')
  await press('Login_LoginButton')
  await screen.findByText('Loading your data...')
  await press('Login_Back')
  await waitFor(() => expect(selectAuthState(store.getState())).toBe('USER_INITIATED_SIGN_OUT'))
  expect(onComplete).not.toHaveBeenCalled()
  backEnd.world.deny([])
})
