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

it('shows the same end date of a free trial after the app was open for days', async () => {
  const now = new Date(2027, 0, 1, 9).getTime()
  const clock = jest.spyOn(Date, 'now').mockReturnValue(now)
  const emptyState = rootReducer(undefined, {type: 'start'})
  const trial = {currentPeriodEndTimestamp: new Date(2027, 0, 10, 8).getTime(), status: 'trialing'}
  const state = {
    ...emptyState,
    auth: {...emptyState.auth, activeUserId: 'me'},
    communities: {...emptyState.communities, FIELD_ACTIVE_COMMUNITY_ID: 'choir'},
    stripe: {...emptyState.stripe, membershipStatus: {choir: {me: trial}}},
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
