import {configureStore} from '@reduxjs/toolkit'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {rootReducer} from '@/model/root/rootReducer'
import {DAY} from '@/model/time/durations'
import {startTranslations} from '@/translations/startTranslations'
import {InAppNotificationType} from './chooseBanner'
import {PureInAppNotification} from './PureInAppNotification'

beforeAll(() => startTranslations())
afterEach(() => jest.restoreAllMocks())

it('shows when the free trial of the open group ends, even days later or with the page of another group in a tab', async () => {
  const now = new Date(2027, 0, 1, 9).getTime()
  const clock = jest.spyOn(Date, 'now').mockReturnValue(now)
  const emptyState = rootReducer(undefined, {type: 'start'})
  const trialUntil = (day: number) => ({
    me: {currentPeriodEndTimestamp: new Date(2027, 0, day, 8).getTime(), status: 'trialing'},
  })
  const state = {
    ...emptyState,
    auth: {...emptyState.auth, activeUserId: 'me'},
    communities: {...emptyState.communities, FIELD_ACTIVE_COMMUNITY_ID: 'choir'},
    communityProfiles: {
      ...emptyState.communityProfiles,
      FIELD_COMMUNITY_PROFILES: {tea: {communityId: 'tea'}},
    },
    groupDiscovery: {discoveryStack: [{communityId: 'tea', marketplaceId: ''}]},
    stripe: {
      ...emptyState.stripe,
      membershipStatus: {choir: trialUntil(10), tea: trialUntil(20)},
    },
  }
  const store = configureStore({reducer: () => ({...state})})
  const renderBanner = () => (
    <Provider store={store}>
      <PureInAppNotification
        banner={{
          isAboutMembership: false,
          sent: null,
          type: InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER,
        }}
        isShown
        onDismiss={() => undefined}
        onPress={() => undefined}
      />
    </Provider>
  )
  const {rerender} = await render(renderBanner())
  expect(screen.getByText(/ends on Jan 10, 2027/)).toBeOnTheScreen()
  clock.mockReturnValue(now + 2 * DAY)
  store.dispatch({type: 'news'})
  await rerender(renderBanner())
  expect(screen.getByText(/ends on Jan 10, 2027/)).toBeOnTheScreen()
})
