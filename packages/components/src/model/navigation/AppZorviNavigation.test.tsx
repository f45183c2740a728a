import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {NavigationContainer, usePreventRemove} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {AppZorviNavigation} from './AppZorviNavigation'
import {isReadyRef, navigatorRef, RootNavigation} from './RootNavigation'

const Stack = createNativeStackNavigator()
const Tabs = createBottomTabNavigator()

const Blank = () => null
const Form = () => {
  usePreventRemove(true, () => {})
  return null
}
const TopicsStack = () => (
  <Stack.Navigator>
    <Stack.Screen component={Blank} name="TopicsScreen" />
  </Stack.Navigator>
)
const EventsStack = () => (
  <Stack.Navigator>
    <Stack.Screen component={Blank} name="EventSummaryScreen" />
    <Stack.Screen component={Blank} name="EventScreen" />
    <Stack.Screen component={Form} name="EditEventScreen" />
  </Stack.Navigator>
)

const openApp = () =>
  render(
    <NavigationContainer ref={navigatorRef}>
      <Tabs.Navigator>
        <Tabs.Screen component={TopicsStack} name="TopicsStack" />
        <Tabs.Screen component={EventsStack} name="EventsStack" />
      </Tabs.Navigator>
    </NavigationContainer>,
  )

const screensOfEventsTab = () =>
  navigatorRef
    .getRootState()
    ?.routes.find(({name}) => name === 'EventsStack')
    ?.state?.routes.map(({name}) => name)

const navigation = new AppZorviNavigation(GetZorviConfig(), jest.fn())

/** As after accepting a request to co-host an event, or saving a new event. */
const openEventAboveList = async () => {
  await act(async () => RootNavigation.openInTab('EventsStack'))
  await act(async () => navigation.goToEvent({communityId: 'choir', eventId: 'concert'}))
}

beforeEach(() => {
  isReadyRef.current = true
})

it('opens an event above the list of events, once', async () => {
  await openApp()
  await openEventAboveList()
  await act(async () => RootNavigation.navigate('TopicsStack'))
  await act(async () => navigation.goToEvent({communityId: 'choir', eventId: 'concert'}))
  expect(screensOfEventsTab()).toEqual(['EventSummaryScreen', 'EventScreen'])
})

it('opens an event if the events tab has not been open yet', async () => {
  await openApp()
  await act(async () => navigation.goToEvent({communityId: 'choir', eventId: 'concert'}))
  expect(navigatorRef.getCurrentRoute()?.name).toBe('EventScreen')
})

it('keeps an unsaved form in the events tab when another event opens there', async () => {
  await openApp()
  await act(async () => RootNavigation.openInTab('EventsStack'))
  await act(async () => navigatorRef.navigate('EventScreen', {eventId: 'rehearsal'}))
  await act(async () => navigatorRef.navigate('EditEventScreen'))
  await act(async () => RootNavigation.openInTab('TopicsStack'))
  await openEventAboveList()
  expect(screensOfEventsTab()).toContain('EditEventScreen')
})
