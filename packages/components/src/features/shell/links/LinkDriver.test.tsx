import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {LoggingService} from '@/model/analytics/LoggingService'
import {SignedInAction, SignedOutAction} from '@/model/auth/authActions'
import {AuthReducer} from '@/model/auth/authSlice'
import {waitForPendingChanges} from '@/model/data/calls/lostResponses'
import {resolveDynamicLink} from '@/model/data/shortLinks/resolveDynamicLink'
import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {AppNavigationReducer} from '@/model/navigation/appNavigationSlice'
import {openAppLink} from '@/model/navigation/links/appLinks'
import {SetAppHasRunBefore, SetNextRestartDeepLink} from '@/model/navigation/navigationActions'
import {navigatorRef, RootNavigation} from '@/model/navigation/RootNavigation'
import {getActiveRouteName} from '@/model/navigation/routeState'
import type {ScreenState} from '@/model/navigation/routeState'
import {LinkDriver} from './LinkDriver'
import {
  hasCopiedLink,
  onSystemLink,
  readCopiedText,
  readInstallLink,
  readLaunchLink,
} from './systemLinks'

jest.mock('./systemLinks')
jest.mock('@/model/data/calls/lostResponses')
jest.mock('@/model/data/shortLinks/resolveDynamicLink')

const config = GetZorviConfig('prod')
const [webHost] = config.UNIVERSAL_LINK_HOST_NAMES
const [shortHost] = config.FIREBASE_DYNAMIC_LINK_HOST_NAMES

const startApp = (
  links: {copied?: string; installed?: string; launch?: string} = {},
  {config: own = config} = {},
) => {
  jest.mocked(hasCopiedLink).mockResolvedValue(!!links.copied)
  jest.mocked(readCopiedText).mockResolvedValue(links.copied ?? '')
  jest.mocked(onSystemLink).mockReturnValue(() => undefined)
  jest.mocked(readInstallLink).mockResolvedValue(links.installed ?? '')
  jest.mocked(readLaunchLink).mockResolvedValue(links.launch ?? null)
  const store = configureStore({
    reducer: combineReducers({
      appNavigation: AppNavigationReducer,
      auth: AuthReducer,
      communities: CommunitiesReducer,
      userSettings: (state = {FIELD_COMMUNITY_IDS: ['c1']}, {type}: {type: string}) => {
        if (type === 'admitted') return {...state, FIELD_COMMUNITY_IDS: ['c3']}
        return type === 'settings'
          ? {FIELD_COMMUNITY_IDS: ['c1', 'c2'], userSettingsFetched: true}
          : state
      },
    }),
  })
  const driver = new LinkDriver({config: own, logger: new LoggingService(), store})
  return {driver, store}
}

const openScreen = (state: ScreenState | undefined): string | undefined => {
  const route = state?.routes.at(-1)
  return route?.state ? openScreen(route.state) : route && getActiveRouteName({routes: [route]})
}

beforeEach(() => void jest.spyOn(navigatorRef, 'isReady').mockReturnValue(true))
afterEach(() => jest.restoreAllMocks())

it('opens the launch link after the sign-in, and only once', async () => {
  const {driver, store} = startApp({launch: 'zorvi:///events/c1/e1'})
  store.dispatch(SignedOutAction(''))
  expect(openScreen(await driver.start())).toBe('LoginScreen')
  const stop = driver.listen()
  openAppLink('app-1-2-ios-3://firebaseauth/link?deep_link_id=https%3A%2F%2Fany')
  await new Promise(process.nextTick)
  stop()
  store.dispatch(SignedInAction('u1'))
  expect(openScreen(await driver.start())).toBe('EventScreen')
  expect(openScreen(await driver.start())).toBe('Home')
})

it('waits for the settings if the link’s group was joined on another device', async () => {
  const {driver, store} = startApp({launch: 'zorvi:///events/c2/e1'})
  store.dispatch(SignedInAction('u1'))
  const state = driver.start()
  setTimeout(() => store.dispatch({type: 'settings'}), 10)
  expect(openScreen(await state)).toBe('EventScreen')
})

it('opens a chat of a group that has admitted the user while the app was suspended', async () => {
  const show = jest.spyOn(RootNavigation, 'open').mockImplementation(() => undefined)
  const {driver, store} = startApp()
  store.dispatch(SignedInAction('u1'))
  store.dispatch({type: 'settings'})
  jest
    .mocked(waitForPendingChanges)
    .mockImplementation(async () => store.dispatch({type: 'admitted'}) as never)
  const stop = driver.listen()
  openAppLink('zorvi://topics/c3/t1')
  await new Promise(resolve => setTimeout(resolve, 10))
  stop()
  expect(show.mock.calls.map(([state]) => openScreen(state))).toEqual(['TopicsChatScreen'])
})

it.each([
  ['a group', 'events/c2/e1', 'EventScreen'],
  ['a personal screen', 'directs/t1', 'DirectChatScreen'],
])(
  'on a new device, shows Home until the settings are loaded, then opens a link to %s',
  async (_, path, name) => {
    const show = jest.spyOn(RootNavigation, 'open').mockImplementation(() => undefined)
    jest.spyOn(RootNavigation, 'isAtHome').mockReturnValue(true)
    jest.spyOn(RootNavigation, 'isAtHomeWithoutTabs').mockReturnValue(true)
    jest.useFakeTimers()
    const {driver, store} = startApp({launch: `zorvi:///${path}`})
    store.dispatch(SignedInAction('u1'))
    const state = driver.start()
    await jest.advanceTimersByTimeAsync(60_000)
    expect(openScreen(await state)).toBe('Home')
    driver.openPendingLink()
    store.dispatch({type: 'settings'})
    await jest.advanceTimersByTimeAsync(0)
    jest.useRealTimers()
    expect(show.mock.calls.map(([shown]) => openScreen(shown))).toEqual([name])
  },
)

it('ignores a sign-out link that launched the app when a user signs in later', async () => {
  const {driver, store} = startApp({launch: 'zorvi:///signout'})
  store.dispatch(SignedOutAction(''))
  await driver.start()
  store.dispatch(SignedInAction('u1'))
  await driver.start()
  expect(store.getState().auth.authState).toBe('SIGNED_IN')
})

it.each([
  ['the app’s page', `https://${webHost}/topics/c1`, 'TopicsScreen'],
  ['a page of a host with the same beginning', `https://${webHost}.evil.example/topics/c1`, 'Home'],
  ['another text', 'topics/c1', 'Home'],
])('on the first start, handles a copied link to %s', async (_, copied, expected) => {
  const {driver, store} = startApp({copied})
  store.dispatch(SignedInAction('u1'))
  expect(openScreen(await driver.start())).toBe(expected)
})

it.each([
  ['opens', {}, 'MembersScreen'],
  ['is ignored if there is a copied one', {copied: `https://${webHost}/topics/c1`}, 'TopicsScreen'],
  ['to another site opens nothing', {installed: 'https://shop.example/members/c1'}, 'Home'],
])('on the first start only, the install link %s', async (_, links, expected) => {
  const {driver, store} = startApp({installed: `https://${webHost}/members/c1`, ...links})
  store.dispatch(SignedInAction('u1'))
  expect(openScreen(await driver.start())).toBe(expected)

  const later = startApp({installed: `https://${webHost}/members/c1`})
  later.store.dispatch(SetAppHasRunBefore())
  later.store.dispatch(SignedInAction('u1'))
  expect(openScreen(await later.driver.start())).toBe('Home')
})

it('ignores copied links without configured hosts, and after the first start', async () => {
  const copied = `https://${webHost}/topics/c1`
  const noHosts = {...config, UNIVERSAL_LINK_HOST_NAMES: []}
  const first = startApp({copied}, {config: noHosts})
  first.store.dispatch(SignedInAction('u1'))
  expect(openScreen(await first.driver.start())).toBe('Home')

  const later = startApp({copied})
  jest.mocked(readCopiedText).mockClear()
  later.store.dispatch(SetAppHasRunBefore())
  await later.driver.start()
  expect(readCopiedText).not.toHaveBeenCalled()
})

it.each([
  ['continues at the stored link', undefined, 'MembersScreen'],
  ['prefers a launch link', 'zorvi:///topics/c1', 'TopicsScreen'],
])('the start after an update %s, and clears the stored link', async (_, launch, name) => {
  const {driver, store} = startApp({launch})
  store.dispatch(SignedInAction('u1'))
  store.dispatch(SetNextRestartDeepLink('zorvi:///members/c1'))
  expect(openScreen(await driver.start())).toBe(name)
  expect(store.getState().appNavigation.nextRestartDeepLink).toBe('')
})

it('resolves short links, and opens nothing for a broken one', async () => {
  const show = jest.spyOn(RootNavigation, 'open').mockImplementation(() => undefined)
  const {driver, store} = startApp()
  store.dispatch(SignedInAction('u1'))
  store.dispatch(ActiveCommunityChanged('c1'))
  const stop = driver.listen()
  jest.mocked(resolveDynamicLink).mockResolvedValueOnce(`https://${webHost}/members/c1`)
  openAppLink(`https://${shortHost}/abc`)
  await new Promise(process.nextTick)
  jest.mocked(resolveDynamicLink).mockRejectedValueOnce(new Error('offline'))
  openAppLink(`https://${shortHost}/abc`)
  openAppLink('zorvi://stripe-redirect/?payment_intent=1')
  openAppLink('zorvi://safepay?setup_intent=1')
  await new Promise(process.nextTick)
  stop()
  openAppLink('/home')
  await new Promise(resolve => setTimeout(resolve, 10))
  expect(show.mock.calls.map(([state]) => openScreen(state))).toEqual(['MembersScreen'])
})

it('reports which links lead to another group', async () => {
  const show = jest.spyOn(RootNavigation, 'open').mockImplementation(() => undefined)
  const {driver, store} = startApp()
  store.dispatch(SignedInAction('u1'))
  store.dispatch({type: 'settings'})
  const stop = driver.listen()
  for (const path of ['/members/c1', '/groupSettings/c1/roles', '/events/c2/e1', '/account']) {
    openAppLink(`zorvi://${path}`)
    await new Promise(process.nextTick)
  }
  stop()
  expect(show.mock.calls.map(([state, press]) => [openScreen(state), press?.isOtherGroup])).toEqual(
    [
      ['MembersScreen', true],
      ['MemberRolesScreen', false],
      ['EventScreen', true],
      ['MyAccountScreen', false],
    ],
  )
})

it('opens a link that arrives before the first screen once that is ready', async () => {
  const show = jest.spyOn(RootNavigation, 'open').mockImplementation(() => undefined)
  const {driver, store} = startApp()
  store.dispatch(SignedInAction('u1'))
  store.dispatch(ActiveCommunityChanged('c1'))
  jest.mocked(navigatorRef.isReady).mockReturnValue(false)
  const stop = driver.listen()
  openAppLink('zorvi://members/c1')
  await new Promise(process.nextTick)
  expect(show).not.toHaveBeenCalled()
  jest.mocked(navigatorRef.isReady).mockReturnValue(true)
  driver.openPendingLink()
  driver.openPendingLink()
  stop()
  expect(show.mock.calls.map(([state]) => openScreen(state))).toEqual(['MembersScreen'])
})

it('continues at the stored screen after a bank’s page, if the app was ended meanwhile', async () => {
  const {driver, store} = startApp({launch: `${config.DEEP_LINK_SCHEME}://stripe-redirect?paid=1`})
  store.dispatch(SignedInAction('u1'))
  store.dispatch(SetNextRestartDeepLink('/events/c1/e1'))
  expect(openScreen(await driver.start())).toBe('EventScreen')
  expect(store.getState().appNavigation.nextRestartDeepLink).toBe('')
})
