import {combineReducers, configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, render, screen, waitFor} from '@testing-library/react-native'
import {Portal} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider, useSelector} from 'react-redux'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {
  selectActiveUserId,
  selectAnonymousUserId,
  selectAuthPhoneNumber,
  selectAuthState,
} from '@/model/auth/authSelectors'
import {ensureUserSettings} from '@/model/auth/settings/ensureUserSettings'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import type {UserSettingsRecord} from '@/model/auth/settings/userSettingsRecord'
import {
  selectActiveUserCommunityIds,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import * as googleSignIn from '@/model/auth/social/googleSignIn'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {Listeners} from '@/model/data/database/Listeners'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import * as clients from '@/model/data/firebaseClients'
import {startTestBackEnd} from '@/model/data/testBackEnd'
import {recordSignIn} from '@/model/notifications/push/signOutState'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {deleteUserData} from '@emulators/leaving/deleteUserData'
import {AuthGate} from './AuthGate'

jest.mock('@/model/data/firebaseClients', () => {
  const actual = jest.requireActual('@/model/data/firebaseClients')
  const {getIdTokenResult, signOut} = actual
  return {
    ...actual,
    getIdTokenResult: jest.fn(getIdTokenResult),
    persistedUser: jest.fn(() => null),
    signOut: jest.fn(signOut),
  }
})

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>

const {setTimeout: setRealTimeout} = globalThis
let delayGate: Promise<void> | undefined

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  // Shortens the session's 5-second delays, or holds them until a test releases them.
  const shortenedTimeout = (run: () => void, delay = 0) => {
    if (delay !== 5000) return setRealTimeout(run, delay)
    return delayGate ? setRealTimeout(() => delayGate?.then(run), 0) : setRealTimeout(run, 300)
  }
  Reflect.set(globalThis, 'setTimeout', shortenedTimeout)
})

afterAll(() => backEnd.stop())

afterEach(async () => {
  if (clients.currentUser()) await act(() => clients.signOut(FirebaseAuth()))
  recordSignIn()
  backEnd.world.faults.clear()
  delayGate = undefined
})

const reducer = combineReducers(sharedRootReducerConfig())

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

const open = async (storedSettings?: UserSettingsRecord, authState = 'SIGNED_OUT') => {
  const actions: string[] = []
  const store = configureStore({
    reducer: (state: ReturnType<typeof reducer> | undefined, action: UnknownAction) => {
      actions.push(action.type.replace('auth/', ''))
      return reducer(state, action)
    },
  })
  if (storedSettings) store.dispatch(UserSettingsChanged(storedSettings))
  const renderedStates: string[] = []
  function Screens() {
    const groups = useSelector(selectActiveUserCommunityIds)
    renderedStates.push([useSelector(selectAuthState), ...(storedSettings ? groups : [])].join())
    return null
  }
  const queryClient = createQueryClient()
  await render(
    <QueryClientProvider client={queryClient}>
      <Provider store={store}>
        <SafeAreaProvider initialMetrics={metrics}>
          <Portal.Host>
            <AuthGate>
              <Screens />
            </AuthGate>
          </Portal.Host>
        </SafeAreaProvider>
      </Provider>
    </QueryClientProvider>,
  )
  const state = () => store.getState()
  await waitFor(() => expect(selectAuthState(state())).toBe(authState))
  return {actions, renderedStates, queryClient, state, store}
}

const signIn = (email = 'leader@example.com') =>
  act(() => clients.signInWithEmailAndPassword(FirebaseAuth(), email, 'sample-password'))

const getActiveListeners = () =>
  Object.values(Listeners).flatMap(entries => Object.values(entries).filter(Boolean))

const readDevices = (userId: string) => backEnd.world.database.read(`userDevices/${userId}`)

const pause = (time: number) => act(() => new Promise(resolve => setRealTimeout(resolve, time)))

it('keeps the screens mounted during sign-in, and clears all user data at sign-out', async () => {
  const {actions, renderedStates, queryClient, state, store} = await open()
  await signIn()
  await waitFor(() => expect(selectUserSettingsFetched(state())).toBe(true))
  expect(selectActiveUserId(state())).toBe('sample-leader')
  expect(selectActiveUserCommunityIds(state())).not.toEqual([])
  expect([...new Set(renderedStates)]).toEqual(['UNKNOWN', 'SIGNED_OUT', 'SIGNED_IN'])
  await waitFor(() => expect(readDevices('sample-leader')).toBeTruthy())

  queryClient.setQueryData(['own'], 'secret')
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_OUT'))
  expect(actions).toContain('SigningOutAction')
  expect(clients.currentUser()).toBeNull()
  expect(selectActiveUserId(state())).toBe('')
  expect(selectActiveUserCommunityIds(state())).toEqual([])
  expect(queryClient.getQueryData(['own'])).toBeUndefined()
  expect(getActiveListeners()).toEqual([])
  expect(readDevices('sample-leader')).toBeNull()
})

it('completes an interrupted sign-out at the next start, before showing the user as signed in', async () => {
  const {store} = await open()
  await signIn()
  jest.mocked(clients.signOut).mockReturnValueOnce(new Promise(() => undefined))
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await screen.unmount()
  expect(clients.currentUser()).not.toBeNull()

  const {renderedStates} = await open()
  expect(renderedStates).not.toContain('SIGNED_IN')
  expect(clients.currentUser()).toBeNull()
})

it('starts no delayed listeners after a sign-out', async () => {
  const {state, store} = await open()
  await signIn()
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_OUT'))
  await pause(400)
  expect(getActiveListeners()).toEqual([])
  expect(readDevices('sample-leader')).toBeNull()
})

it('signs out even if other steps fail', async () => {
  const {state, store} = await open()
  await signIn()
  backEnd.world.faults.set('auth-userSignedOut', {code: 'internal'})
  const google = jest.spyOn(googleSignIn, 'signOutOfGoogle').mockRejectedValue(new Error('Google'))
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_OUT'))
  expect(google).toHaveBeenCalled()
  expect(clients.currentUser()).toBeNull()
})

it('continues the session if signing out fails', async () => {
  const {state, store} = await open()
  await signIn()
  await waitFor(() => expect(selectUserSettingsFetched(state())).toBe(true))
  jest.mocked(clients.signOut).mockRejectedValueOnce(new Error('No'))
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_IN'))
  await waitFor(() => expect(selectActiveUserCommunityIds(state())).not.toEqual([]))
})

it('clears the stored user data if Firebase Auth no longer has a user at app start', async () => {
  const {state} = await open({communities: {walk: true}})
  expect(selectActiveUserCommunityIds(state())).toEqual([])
})

it('clears the stored data of another user who was signed in at the last start', async () => {
  await open()
  await signIn()
  await screen.unmount()
  const {renderedStates} = await open({communities: {walk: true}}, 'SIGNED_IN')
  expect(renderedStates).toContain('SIGNED_IN')
  expect(renderedStates).not.toContain('SIGNED_IN,walk')
})

it('shows a persisted user as signed in until Firebase Auth reports otherwise', async () => {
  jest.mocked(clients.persistedUser).mockReturnValueOnce({isAnonymous: false, uid: 'sample-leader'})
  const {actions, renderedStates, state} = await open({communities: {walk: true}})
  expect(actions).toContain('SignedInAction')
  expect([...new Set(renderedStates)].map(seen => seen.split(',')[0])).toContain('SIGNED_IN')
  expect(selectActiveUserId(state())).toBe('')
  expect(selectActiveUserCommunityIds(state())).toEqual([])
  expect(getActiveListeners()).toEqual([])
})

it('treats an anonymous user during an email sign-in as signed out', async () => {
  const {state} = await open()
  await act(() => clients.signInAnonymously(FirebaseAuth()))
  await waitFor(() => expect(selectAnonymousUserId(state())).toBe(clients.currentUser()?.uid))
  expect(selectAuthState(state())).toBe('SIGNED_OUT')
  expect(selectActiveUserId(state())).toBe('')
})

it.each([
  ['AuthGate', async () => {}],
  ['Firebase Auth', () => clients.signOut(FirebaseAuth())],
])('a user with an expired token is signed out by %s, and sees a message', async (_, signOut) => {
  const {state} = await open()
  jest.mocked(clients.getIdTokenResult).mockImplementationOnce(async () => {
    await signOut()
    throw Object.assign(new Error('Expired'), {code: 'auth/user-token-expired'})
  })
  await signIn()
  await screen.findByText('You have been signed out')
  expect(clients.currentUser()).toBeNull()
  expect(selectAuthState(state())).toBe('SIGNED_OUT')
})

it('switches users when another user signs in in another browser tab', async () => {
  const {actions, queryClient, state} = await open()
  await signIn()
  await waitFor(() => expect(selectActiveUserCommunityIds(state())).not.toEqual([]))
  queryClient.setQueryData(['own'], 'secret')
  actions.length = 0
  backEnd.world.accounts.add({email: 'newcomer@example.com', plainPassword: 'sample-password'})
  await signIn('newcomer@example.com')
  await waitFor(() => expect(selectActiveUserId(state())).toBe(clients.currentUser()?.uid))
  expect(clients.currentUser()?.email).toBe('newcomer@example.com')
  expect(actions).toContain('SigningOutAction')
  expect(selectActiveUserCommunityIds(state())).toEqual([])
  expect(queryClient.getQueryData(['own'])).toBeUndefined()
})

it('updates a phone number that was added on another device', async () => {
  const {state} = await open()
  const {accounts, database} = backEnd.world
  const account = accounts.add({email: 'two@example.com', plainPassword: 'sample-password'})
  await signIn('two@example.com')
  expect(selectAuthPhoneNumber(state())).toBe('')

  const phoneNumber = '+12025550166'
  accounts.update(account, {phoneNumber})
  database.write({[`userSettings/${account.userId}`]: {creationTimestamp: 1, phoneNumber}})
  await waitFor(() => expect(selectAuthPhoneNumber(state())).toBe(phoneNumber))
})

it('signs out when the account is deleted on another device', async () => {
  const {state} = await open()
  backEnd.world.accounts.add({email: 'leaving@example.com', plainPassword: 'sample-password'})
  await signIn('leaving@example.com')
  const userId = clients.currentUser()?.uid ?? ''
  backEnd.world.database.write({[`userSettings/${userId}`]: {creationTimestamp: 1}})
  await waitFor(() => expect(selectUserSettingsFetched(state())).toBe(true))

  deleteUserData(backEnd.world, userId)
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_OUT'))
  expect(clients.currentUser()).toBeNull()
})

it('creates a missing settings record after an interrupted registration', async () => {
  let release = () => undefined as void
  delayGate = new Promise(resolve => {
    release = resolve
  })
  const {state, store} = await open()
  backEnd.world.accounts.add({email: 'late@example.com', plainPassword: 'sample-password'})
  await signIn('late@example.com')
  const userId = clients.currentUser()?.uid ?? ''
  backEnd.world.deny([['userSettings']])
  const signUp = ensureUserSettings({fullName: 'Ada Byron', isNewUser: true, userId})
  await expect(store.dispatch(signUp)).rejects.toThrow(/permission/i)
  backEnd.world.deny([])
  release()

  const written = {
    creationTimestamp: expect.any(Number),
    email: 'late@example.com',
    firstName: 'Ada',
    lastName: 'Byron',
  }
  await waitFor(() =>
    expect(backEnd.world.database.read(`userSettings/${userId}`)).toMatchObject(written),
  )
  await waitFor(() => expect(selectUserSettingsFetched(state())).toBe(true))
})
