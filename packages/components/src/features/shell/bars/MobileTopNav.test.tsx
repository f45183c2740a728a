/*
 * Renders the top bar with a fixed store and a partial navigation, and checks the badges on the
 * drawer and inbox buttons as well as the guard against repeated taps. Fake timers move the clock
 * between presses, so the guard's waiting time is tested without real delays.
 */
import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {SafeAreaInsetsContext} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {MobileTopNav} from './MobileTopNav'

jest.mock('@/model/groups/profile/useCommunityProfile', () => ({
  useCommunityProfile: () => null,
}))

/**
 * The test's reducer returns this object for each action, so the counts can't change while the
 * test runs.
 */
const state = {
  auth: {activeUserId: 'u1'},
  communities: {FIELD_ACTIVE_COMMUNITY_ID: 'c1'},
  communityProfiles: {FIELD_COMMUNITY_PROFILES: {c1: {communityName: 'Night Owls'}}},
  threads: {},
  ui: {inAppBadges: {communityLastActivity: {c2: 1, c3: 1, c4: 1}, inboxNotifications: 25}},
  userEvents: {},
  userProfiles: {},
  userSettings: {newGroupIds: ['1', '2', '3', '4', '5', '6', '7', '8']},
}

// Done here rather than at the end of the test, so that real timers return even if an expectation
// fails.
afterEach(() => jest.useRealTimers())

it('shows unread counts, and opens the inbox only once on quick taps', async () => {
  jest.useFakeTimers()
  const logger = new LoggingService()
  const logEvent = jest.spyOn(logger, 'logEvent')
  const goToNotificationCenterScreen = jest.fn()
  await render(
    <Provider store={configureStore({reducer: () => state})}>
      <LoggingContext value={logger}>
        <ZorviNavigationProvider value={partialNavigation({goToNotificationCenterScreen})}>
          <SafeAreaInsetsContext value={{bottom: 0, left: 0, right: 0, top: 0}}>
            <MobileTopNav />
          </SafeAreaInsetsContext>
        </ZorviNavigationProvider>
      </LoggingContext>
    </Provider>,
  )
  // Three groups with activity and eight new groups make 11, which is shortened to `9+`. The inbox
  // count is passed on as a number and appears in full.
  expect(screen.getByTestId('drawer-button')).toHaveTextContent(/9\+/)
  const bell = screen.getByTestId('TopNav_NotificationCenter')
  expect(bell).toHaveTextContent('25')

  await fireEvent.press(bell)
  // At 1.9 seconds the second press must still be ignored, and it must not be logged either.
  await act(async () => jest.advanceTimersByTime(1900))
  await fireEvent.press(bell)
  expect(goToNotificationCenterScreen).toHaveBeenCalledTimes(1)
  expect(logEvent.mock.calls).toEqual([
    [AnalyticsEvent.TopNav_NotificationCenter, {badgeCount: 25}],
  ])
  // This brings the clock to 2.1 seconds after the first press. The ignored press must not have
  // extended the wait.
  await act(async () => jest.advanceTimersByTime(200))
  await fireEvent.press(bell)
  expect(goToNotificationCenterScreen).toHaveBeenCalledTimes(2)
})
