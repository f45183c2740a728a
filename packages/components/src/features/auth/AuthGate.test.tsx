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

const {setTimeout: wait} = globalThis
let held: Promise<void> | undefined

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  // What the session puts off by seconds comes after a moment, or when the test says so.
  const waitLess = (run: () => void, delay = 0) => {
    if (delay !== 5000) return wait(run, delay)
    return held ? wait(() => held?.then(run), 0) : wait(run, 300)
  }
  Reflect.set(globalThis, 'setTimeout', waitLess)
})

afterAll(() => backEnd.stop())

afterEach(async () => {
  if (clients.currentUser()) await act(() => clients.signOut(FirebaseAuth()))
  recordSignIn()
  backEnd.world.faults.clear()
  held = undefined
})

const reducer = combineReducers(sharedRootReducerConfig())

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

const open = async (kept?: UserSettingsRecord, authState = 'SIGNED_OUT') => {
  const actions: string[] = []
  const store = configureStore({
    reducer: (state: ReturnType<typeof reducer> | undefined, action: UnknownAction) => {
      actions.push(action.type.replace('auth/', ''))
      return reducer(state, action)
    },
  })
  if (kept) store.dispatch(UserSettingsChanged(kept))
  const drawn: string[] = []
  function Screens() {
    const groups = useSelector(selectActiveUserCommunityIds)
    drawn.push([useSelector(selectAuthState), ...(kept ? groups : [])].join())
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
  return {actions, drawn, queryClient, state, store}
}

const signIn = (email = 'leader@example.com') =>
  act(() => clients.signInWithEmailAndPassword(FirebaseAuth(), email, 'sample-password'))

const listening = () =>
  Object.values(Listeners).flatMap(entries => Object.values(entries).filter(Boolean))

const devicesOf = (userId: string) => backEnd.world.database.read(`userDevices/${userId}`)

const pause = (time: number) => act(() => new Promise(resolve => wait(resolve, time)))

it('keeps the screens while somebody signs in, and leaves nothing of them after a sign-out', async () => {
  const {actions, drawn, queryClient, state, store} = await open()
  await signIn()
  await waitFor(() => expect(selectUserSettingsFetched(state())).toBe(true))
  expect(selectActiveUserId(state())).toBe('sample-leader')
  expect(selectActiveUserCommunityIds(state())).not.toEqual([])
  expect([...new Set(drawn)]).toEqual(['UNKNOWN', 'SIGNED_OUT', 'SIGNED_IN'])
  await waitFor(() => expect(devicesOf('sample-leader')).toBeTruthy())

  queryClient.setQueryData(['own'], 'secret')
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_OUT'))
  expect(actions).toContain('SigningOutAction')
  expect(clients.currentUser()).toBeNull()
  expect(selectActiveUserId(state())).toBe('')
  expect(selectActiveUserCommunityIds(state())).toEqual([])
  expect(queryClient.getQueryData(['own'])).toBeUndefined()
  expect(listening()).toEqual([])
  expect(devicesOf('sample-leader')).toBeNull()
})

it('ends a sign-out that the closing app has cut off, before anything is drawn', async () => {
  const {store} = await open()
  await signIn()
  jest.mocked(clients.signOut).mockReturnValueOnce(new Promise(() => undefined))
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await screen.unmount()
  expect(clients.currentUser()).not.toBeNull()

  const {drawn} = await open()
  expect(drawn).not.toContain('SIGNED_IN')
  expect(clients.currentUser()).toBeNull()
})

it('starts nothing late for somebody who has left by then', async () => {
  const {state, store} = await open()
  await signIn()
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_OUT'))
  await pause(400)
  expect(listening()).toEqual([])
  expect(devicesOf('sample-leader')).toBeNull()
})

it('signs out although other steps fail', async () => {
  const {state, store} = await open()
  await signIn()
  backEnd.world.faults.set('auth-userSignedOut', {code: 'internal'})
  const google = jest.spyOn(googleSignIn, 'signOutOfGoogle').mockRejectedValue(new Error('Google'))
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_OUT'))
  expect(google).toHaveBeenCalled()
  expect(clients.currentUser()).toBeNull()
})

it('goes on with the session when the person could not be signed out', async () => {
  const {state, store} = await open()
  await signIn()
  await waitFor(() => expect(selectUserSettingsFetched(state())).toBe(true))
  jest.mocked(clients.signOut).mockRejectedValueOnce(new Error('No'))
  await act(async () => store.dispatch(UserInitiatedSignOutAction()))
  await waitFor(() => expect(selectAuthState(state())).toBe('SIGNED_IN'))
  await waitFor(() => expect(selectActiveUserCommunityIds(state())).not.toEqual([]))
})

it('forgets the last person when the client lost them while the app was closed', async () => {
  const {state} = await open({communities: {walk: true}})
  expect(selectActiveUserCommunityIds(state())).toEqual([])
})

it('shows nothing of the last person to somebody who was signed in while the app was closed', async () => {
  await open()
  await signIn()
  await screen.unmount()
  const {drawn} = await open({communities: {walk: true}}, 'SIGNED_IN')
  expect(drawn).toContain('SIGNED_IN')
  expect(drawn).not.toContain('SIGNED_IN,walk')
})

it('shows remembered people their screens at once, until the client says that they are signed out', async () => {
  jest.mocked(clients.persistedUser).mockReturnValueOnce({isAnonymous: false, uid: 'sample-leader'})
  const {actions, drawn, state} = await open({communities: {walk: true}})
  expect(actions).toContain('SignedInAction')
  expect([...new Set(drawn)].map(seen => seen.split(',')[0])).toContain('SIGNED_IN')
  expect(selectActiveUserId(state())).toBe('')
  expect(selectActiveUserCommunityIds(state())).toEqual([])
  expect(listening()).toEqual([])
})

it('a visitor in the middle of an e-mail sign-in is not signed in', async () => {
  const {state} = await open()
  await act(() => clients.signInAnonymously(FirebaseAuth()))
  await waitFor(() => expect(selectAnonymousUserId(state())).toBe(clients.currentUser()?.uid))
  expect(selectAuthState(state())).toBe('SIGNED_OUT')
  expect(selectActiveUserId(state())).toBe('')
})

it.each([
  ['the gate', async () => {}],
  ['the client itself', () => clients.signOut(FirebaseAuth())],
])('an account that refuses its token is signed out by %s, and told', async (_, signOut) => {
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

it('follows another tab of the browser, where somebody else has signed in', async () => {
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

it('knows a number that was added on another device', async () => {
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

it('signs out whose account was deleted on another device', async () => {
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

it('gives a record to somebody whose app was closed before it was written', async () => {
  let release = () => undefined as void
  held = new Promise(resolve => {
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
