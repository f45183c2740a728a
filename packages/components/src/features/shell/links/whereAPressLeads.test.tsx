import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {NavigationContainer, useIsFocused} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {LoggingService} from '@/model/analytics/LoggingService'
import {SignedInAction} from '@/model/auth/authActions'
import {AuthReducer} from '@/model/auth/authSlice'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {AppNavigationReducer} from '@/model/navigation/appNavigationSlice'
import {AppZorviNavigation} from '@/model/navigation/AppZorviNavigation'
import {openAppLink} from '@/model/navigation/links/appLinks'
import {isReadyRef, navigatorRef} from '@/model/navigation/RootNavigation'
import {type StackName, StackRoots, TopNavScreens} from '@/model/navigation/stackRoots'
import {screensOfStack} from '../screens'
import {LinkDriver} from './LinkDriver'

jest.mock('./systemLinks', () => ({onSystemLink: () => () => undefined}))

const Stack = createNativeStackNavigator()
const Tabs = createBottomTabNavigator()
const Blank = () => null

/** The app's stack, with empty screens. */
const stackOf = (name: StackName, inner: readonly StackName[] = []) => {
  const screens = screensOfStack(name).map(([screen]) => [screen, Blank] as const)
  const stacks = inner.map(stack => [stack, stackOf(stack)] as const)
  return function Screens() {
    return (
      <Stack.Navigator initialRouteName={StackRoots[name]}>
        {[...screens, ...stacks].map(([screen, component]) => (
          <Stack.Screen component={component} key={screen} name={screen} />
        ))}
      </Stack.Navigator>
    )
  }
}

const TopicsStack = stackOf('TopicsStack', TopNavScreens)
const EventsStack = stackOf('EventsStack', TopNavScreens)
const GroupSettingsStack = stackOf('GroupSettingsStack', ['GroupAdminStack', ...TopNavScreens])
const DiscoveryStack = stackOf('DiscoveryStack', TopNavScreens)
const ReferZorviStack = stackOf('ReferZorviStack')

const Home = () => (
  <Tabs.Navigator backBehavior="firstRoute">
    <Tabs.Screen component={TopicsStack} name="TopicsStack" />
    <Tabs.Screen component={EventsStack} name="EventsStack" />
    <Tabs.Screen component={GroupSettingsStack} name="GroupSettingsStack" />
  </Tabs.Navigator>
)

const WhileFocused = ({children}: {children: ReactNode}) => (useIsFocused() ? children : null)

const App = () => (
  <NavigationContainer ref={navigatorRef}>
    <Tabs.Navigator
      backBehavior="history"
      screenLayout={({children}) => <WhileFocused>{children}</WhileFocused>}
    >
      <Tabs.Screen component={Home} name="Home" />
      <Tabs.Screen component={DiscoveryStack} name="DiscoveryStack" />
      <Tabs.Screen component={ReferZorviStack} name="ReferZorviStack" />
    </Tabs.Navigator>
  </NavigationContainer>
)

let stopDriver = () => {}
afterEach(() => stopDriver())

/** Opens the app of a member of "run" and "choir", with "run" as the active group. */
const openApp = async () => {
  const store = configureStore({
    reducer: combineReducers({
      appNavigation: AppNavigationReducer,
      auth: AuthReducer,
      communities: CommunitiesReducer,
      userSettings: () => ({FIELD_COMMUNITY_IDS: ['run', 'choir'], userSettingsFetched: true}),
    }),
  })
  store.dispatch(SignedInAction('ann'))
  store.dispatch(ActiveCommunityChanged('run'))
  const config = GetZorviConfig('prod')
  stopDriver = new LinkDriver({config, logger: new LoggingService(), store}).listen()
  isReadyRef.current = true
  await render(<App />)
  return {navigation: new AppZorviNavigation(config, store.dispatch), store}
}

const settle = () =>
  act(async () => {
    for (let turn = 0; turn < 6; turn++) await new Promise(resolve => setImmediate(resolve))
  })

type Press = 'link' | 'notification' | 'tab'

const press = async (kind: Press, path: string, navigation: AppZorviNavigation) => {
  await act(async () => {
    if (kind === 'tab') navigation.goToGroup_Events(path)
    else openAppLink(`zorvi:/${path}`, {above: kind === 'notification'})
  })
  await settle()
}

/** The open screen, and those to which the user can go back. */
const readTrail = async () => {
  const trail = [navigatorRef.getCurrentRoute()?.name]
  while (navigatorRef.canGoBack()) {
    await act(async () => navigatorRef.goBack())
    trail.push(navigatorRef.getCurrentRoute()?.name)
  }
  return trail.join(' < ')
}

/**
 * Where the user is, what they press, and the screens from the opened one back to the first. A link opens a screen in
 * its own place, with the first screen of its tab below it. A notification opens above the current screen. Another
 * group replaces Home; only personal screens, such as the inbox, stay below.
 */
it.each<[from: string, kind: Press, path: string, trail: string, group: string]>([
  [
    '/topics/run',
    'link',
    '/events/run/e1',
    'EventScreen < EventSummaryScreen < TopicsScreen',
    'run',
  ],
  ['/topics/run', 'notification', '/events/run/e1', 'EventScreen < TopicsScreen', 'run'],
  [
    '/topics/run',
    'notification',
    '/groupSettings/run/roles',
    'MemberRolesScreen < GroupAdminScreen < GroupSettingsScreen < TopicsScreen',
    'run',
  ],
  ['/topics/run/t1', 'notification', '/topics/run/t1', 'TopicsChatScreen < TopicsScreen', 'run'],
  [
    '/topics/run/t1',
    'notification',
    '/topics/run/t2',
    'TopicsChatScreen < TopicsChatScreen < TopicsScreen',
    'run',
  ],
  [
    '/topics/run/t1',
    'notification',
    '/topics/choir/t7',
    'TopicsChatScreen < TopicsScreen',
    'choir',
  ],
  ['/topics/run/t1', 'tab', 'run', 'EventSummaryScreen < TopicsChatScreen < TopicsScreen', 'run'],
  ['/topics/run/t1', 'tab', 'choir', 'EventSummaryScreen < TopicsScreen', 'choir'],
  [
    '/topics/run/t1',
    'link',
    '/account',
    'MyAccountScreen < TopicsChatScreen < TopicsScreen',
    'run',
  ],
  [
    '/inbox',
    'notification',
    '/events/run/e1',
    'EventScreen < NotificationCenterScreen < TopicsScreen',
    'run',
  ],
  [
    '/inbox',
    'notification',
    '/topics/choir/t7',
    'TopicsChatScreen < NotificationCenterScreen < TopicsScreen',
    'choir',
  ],
  ['/inbox', 'link', '/topics/run', 'TopicsScreen', 'run'],
  [
    '/referZorvi',
    'link',
    '/inbox',
    'NotificationCenterScreen < TopicsScreen < ReferZorviScreen',
    'run',
  ],
  [
    '/directs/d1',
    'notification',
    '/directs/d2',
    'DirectChatScreen < DirectChatScreen < TopicsScreen',
    'run',
  ],
  [
    '/g/tennis',
    'notification',
    '/events/choir/e7',
    'EventScreen < GroupPageScreen < GroupDiscoveryScreen < TopicsScreen',
    'choir',
  ],
  [
    '/g/tennis',
    'link',
    '/events/choir/e7',
    'EventScreen < EventSummaryScreen < TopicsScreen',
    'choir',
  ],
])('from %s, a %s to %s opens %s', async (from, kind, path, trail, group) => {
  const {navigation, store} = await openApp()
  await press('link', from, navigation)
  await press(kind, path, navigation)
  const activeId = selectActiveCommunityId(store.getState())
  expect(await readTrail()).toBe(trail)
  expect(activeId).toBe(group)
})
