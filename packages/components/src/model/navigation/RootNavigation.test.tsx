import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {NavigationContainer, usePreventRemove} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import {isReadyRef, navigatorRef, RootNavigation} from './RootNavigation'

const Stack = createNativeStackNavigator()

const Blank = () => null

const MyAccountStack = () => (
  <Stack.Navigator>
    <Stack.Screen component={Blank} name="MyAccountScreen" />
    <Stack.Screen component={Blank} name="ChangeLoginScreen" />
  </Stack.Navigator>
)

const DiscoveryStack = () => (
  <Stack.Navigator>
    <Stack.Screen component={Blank} name="GroupDiscoveryScreen" />
    <Stack.Screen component={MyAccountStack} name="MyAccountStack" />
  </Stack.Navigator>
)

it.each([
  ['above the open screen', 'DiscoveryStack', ['DiscoveryStack']],
  ['from an area that does not have it', 'InviteStack', ['InviteStack', 'DiscoveryStack']],
])('opens the account %s', async (_, openArea, areas) => {
  isReadyRef.current = true
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator initialRouteName={openArea}>
        <Stack.Screen component={Blank} name="InviteStack" />
        <Stack.Screen component={DiscoveryStack} name="DiscoveryStack" />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  await act(async () => RootNavigation.navigate('MyAccountStack', {screen: 'ChangeLoginScreen'}))
  expect(navigatorRef.getCurrentRoute()?.name).toBe('ChangeLoginScreen')
  expect(navigatorRef.getRootState()?.routes.map(({name}) => name)).toEqual(areas)
})

it('returns from a personal screen that a link opened to the tab where the link was pressed', async () => {
  isReadyRef.current = true
  const Tabs = () => (
    <Stack.Navigator initialRouteName="MembersStack">
      {['TopicsStack', 'MembersStack'].map(name => (
        <Stack.Screen component={DiscoveryStack} key={name} name={name} />
      ))}
    </Stack.Navigator>
  )
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator>
        <Stack.Screen component={Tabs} name="Home" />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  const account = {
    name: 'MyAccountStack',
    state: {
      routes: [
        {name: 'MyAccountScreen'},
        {name: 'ChangeLoginScreen', params: {communityId: 'runners'}},
      ],
    },
  }
  const topics = {name: 'TopicsStack', state: {routes: [{name: 'TopicsScreen'}, account]}}
  await act(async () => RootNavigation.open({routes: [{name: 'Home', state: {routes: [topics]}}]}))
  expect(navigatorRef.getCurrentRoute()?.name).toBe('ChangeLoginScreen')
  await act(async () => navigatorRef.goBack())
  expect(navigatorRef.getCurrentRoute()?.name).toBe('GroupDiscoveryScreen')
  const [home] = navigatorRef.getRootState()?.routes ?? []
  expect(home?.state?.routes.map(({name}) => name)).toEqual(['MembersStack'])
})

const Tabs = createBottomTabNavigator()

const stackOf = (...names: string[]) =>
  function Screens() {
    return (
      <Stack.Navigator>
        {names.map(name => (
          <Stack.Screen component={Blank} key={name} name={name} />
        ))}
      </Stack.Navigator>
    )
  }

const inbox = 'NotificationCenterStack'
const TopicsStack = stackOf('TopicsScreen', 'TopicsChatScreen', inbox)
const MembersStack = stackOf('MembersScreen', 'EventScreen', inbox)

const HomeTabs = () => (
  <Tabs.Navigator backBehavior="firstRoute">
    <Tabs.Screen component={TopicsStack} name="TopicsStack" />
    <Tabs.Screen component={MembersStack} name="MembersStack" />
  </Tabs.Navigator>
)

it.each([
  ['an event', ['EventsStack', 'EventSummaryScreen', 'EventScreen']],
  ['a topic of another tab', ['TopicsStack', 'TopicsScreen', 'TopicsChatScreen']],
])('returns to the inbox from %s that was opened there', async (_, [stack, first, pressed]) => {
  isReadyRef.current = true
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator>
        <Stack.Screen component={HomeTabs} name="Home" />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  await act(async () =>
    navigatorRef.navigate('Home', {params: {screen: inbox}, screen: 'MembersStack'}),
  )
  const tab = {name: stack, state: {routes: [{name: first}, {name: pressed}]}}
  await act(async () =>
    RootNavigation.open({routes: [{name: 'Home', state: {routes: [tab]}}]}, {above: true}),
  )
  expect(navigatorRef.getCurrentRoute()?.name).toBe(pressed)
  await act(async () => navigatorRef.goBack())
  expect(navigatorRef.getCurrentRoute()?.name).toBe(inbox)
})

it('returns from a direct chat to the one that was open when its notification was pressed', async () => {
  isReadyRef.current = true
  const chats = 'DirectChatStack'
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator initialRouteName={chats}>
        <Stack.Screen component={HomeTabs} name="Home" />
        <Stack.Screen
          component={stackOf('DirectChatSummaryScreen', 'DirectChatScreen')}
          name={chats}
        />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  const press = async (threadId: string) => {
    const screens = [
      {name: 'DirectChatSummaryScreen'},
      {name: 'DirectChatScreen', params: {threadId}},
    ]
    const tab = {
      name: 'TopicsStack',
      state: {routes: [{name: 'TopicsScreen'}, {name: chats, state: {routes: screens}}]},
    }
    await act(async () =>
      RootNavigation.open({routes: [{name: 'Home', state: {routes: [tab]}}]}, {above: true}),
    )
  }
  await press('ann')
  await press('bo')
  await press('bo')
  expect(navigatorRef.getCurrentRoute()?.params).toMatchObject({threadId: 'bo'})
  await act(async () => navigatorRef.goBack())
  expect(navigatorRef.getCurrentRoute()?.params).toMatchObject({threadId: 'ann'})
})

const chat = {threadId: 't1'}
const stackWith = (name: string, first: string, screen: {name: string}) => ({
  name,
  state: {routes: [{name: first}, {params: chat, ...screen}]},
})
const directChats = stackWith('DirectChatStack', 'DirectChatSummaryScreen', {
  name: 'DirectChatScreen',
})

it.each([
  [
    'an event that was opened from the topics',
    'TopicsChatScreen',
    stackWith('EventsStack', 'EventSummaryScreen', {name: 'EventChatScreen'}),
  ],
  [
    'a person that was opened from a profile',
    'DirectChatScreen',
    stackWith('TopicsStack', 'TopicsScreen', directChats),
  ],
])('a notification doesn’t open the chat of %s a second time', async (_, open, tab) => {
  isReadyRef.current = true
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator>
        <Stack.Screen component={Blank} initialParams={chat} name={open} />
        <Stack.Screen component={Blank} name="EventChatScreen" />
        <Stack.Screen component={Blank} name="DirectChatStack" />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  await act(async () =>
    RootNavigation.open({routes: [{name: 'Home', state: {routes: [tab]}}]}, {above: true}),
  )
  expect(navigatorRef.getRootState()?.routes).toHaveLength(1)
})

it.each([
  ['that was left at a deeper screen', {screen: 'EventScreen'}],
  ['that has not been opened yet', undefined],
])('opens the first screen of a tab %s', async (_, leftAt) => {
  isReadyRef.current = true
  await render(
    <NavigationContainer ref={navigatorRef}>
      <HomeTabs />
    </NavigationContainer>,
  )
  if (leftAt) await act(async () => navigatorRef.navigate('MembersStack', leftAt))
  await act(async () => RootNavigation.openInTab('TopicsStack'))
  await act(async () => RootNavigation.openInTab('MembersStack'))
  expect(navigatorRef.getCurrentRoute()?.name).toBe('MembersScreen')
})

const GroupPages = stackOf('GroupPageScreen', 'EventScreen')

it('returns from another group’s event to the group page where it was pressed', async () => {
  isReadyRef.current = true
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator>
        <Stack.Screen component={GroupPages} name="DiscoveryStack" />
        <Stack.Screen component={HomeTabs} name="Home" />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  const screens = [{name: 'EventSummaryScreen'}, {name: 'EventScreen'}]
  const tab = {name: 'EventsStack', state: {routes: screens}}
  await act(async () =>
    RootNavigation.open(
      {routes: [{name: 'Home', state: {routes: [tab]}}]},
      {above: true, isOtherGroup: true},
    ),
  )
  expect(navigatorRef.getCurrentRoute()?.name).toBe('EventScreen')
  await act(async () => navigatorRef.goBack())
  expect(navigatorRef.getCurrentRoute()?.name).toBe('GroupPageScreen')
})

const membersTab = {name: 'MembersStack', state: {routes: [{name: 'MembersScreen'}]}}

it.each([
  ['the tab', () => RootNavigation.openInTab('MembersStack')],
  [
    'a link to the tab',
    () => RootNavigation.open({routes: [{name: 'Home', state: {routes: [membersTab]}}]}),
  ],
])('%s asks before it closes an unsaved form that was left open there', async (_, returnToTab) => {
  isReadyRef.current = true
  const ask = jest.fn()
  const Form = () => {
    usePreventRemove(true, ask)
    return null
  }
  const FormStack = () => (
    <Stack.Navigator>
      <Stack.Screen component={Blank} name="MembersScreen" />
      <Stack.Screen component={Form} name="InviteScreen" />
    </Stack.Navigator>
  )
  const HomeWithForm = () => (
    <Tabs.Navigator>
      <Tabs.Screen component={TopicsStack} name="TopicsStack" />
      <Tabs.Screen component={FormStack} name="MembersStack" />
    </Tabs.Navigator>
  )
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator>
        <Stack.Screen component={HomeWithForm} name="Home" />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  await act(async () => RootNavigation.openInTab('MembersStack'))
  await act(async () => navigatorRef.navigate('InviteScreen'))
  await act(async () => RootNavigation.openInTab('TopicsStack'))
  await act(async () => returnToTab())
  expect(ask).toHaveBeenCalledTimes(1)
  expect(navigatorRef.getCurrentRoute()?.name).toBe('InviteScreen')
})

it('a link passes its parameters to the first screen of an open tab', async () => {
  isReadyRef.current = true
  const GroupTab = () => (
    <Stack.Navigator>
      <Stack.Screen component={Blank} name="GroupSettingsScreen" />
    </Stack.Navigator>
  )
  const Home = () => (
    <Tabs.Navigator>
      <Tabs.Screen component={GroupTab} name="GroupSettingsStack" />
    </Tabs.Navigator>
  )
  await render(
    <NavigationContainer ref={navigatorRef}>
      <Stack.Navigator>
        <Stack.Screen component={Home} name="Home" />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  const params = {communityId: 'runners', referrer: 'CheckInMilestone'}
  const screen = {name: 'GroupSettingsScreen', params}
  const tab = {name: 'GroupSettingsStack', state: {routes: [screen]}}
  await act(async () => RootNavigation.open({routes: [{name: 'Home', state: {routes: [tab]}}]}))
  expect(navigatorRef.getCurrentRoute()?.params).toEqual(params)
})
