import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, render, screen} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {JoinNowButton} from '@/features/joining/join/JoinNowButton'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {shownInvites} from '@/model/invites/shownInvites'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {GroupPage} from './GroupPage'

const mockEvents = Array.from({length: 8}, (_, index) => ({id: `e${index}`, name: `Run ${index}`}))
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  FirebaseFunctions: () => ({httpsCallable: () => async () => ({data: {events: mockEvents}})}),
}))
jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({ref: () => ({off: jest.fn(), on: jest.fn()})}),
}))
jest.mock('@/features/joining/join/JoinNowButton', () => ({
  JoinNowButton: jest.fn(() => null),
}))
const mockPaywall: {onComplete?: () => void} = {}
jest.mock('@/features/payments/paywall/PaywallContextualMenu', () => ({
  PaywallContextualMenu: ({onComplete}: {onComplete: () => void}) => {
    mockPaywall.onComplete = onComplete
    return null
  },
}))

const client = createQueryClient()
const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
const goToDeepLink = jest.fn()
const goToGroup_Members = jest.fn()

beforeEach(() => jest.useFakeTimers())
afterEach(() => {
  clearQueryCache(client)
  jest.useRealTimers()
})
const advanceTime = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds))

const store = configureStore({
  reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
})
const page = (profile: CommunityProfileRecord, membership: GroupMembership) => (
  <QueryClientProvider client={client}>
    <Provider store={store}>
      <ZorviNavigationProvider value={partialNavigation({goToDeepLink, goToGroup_Members})}>
        <SafeAreaProvider initialMetrics={metrics}>
          <GroupPage
            communityProfile={{communityId: 'run', ...profile}}
            groupMembership={membership}
          />
        </SafeAreaProvider>
      </ZorviNavigationProvider>
    </Provider>
  </QueryClientProvider>
)

it('shows the member count from 10 members, and at most 12 leaders and 6 events', async () => {
  const leaders = Object.fromEntries(Array.from({length: 15}, (_, index) => [`u${index}`, true]))
  const profile = {ambassadorUserIds: leaders, metrics: {countActiveMembers: 10}}
  const {rerender} = await render(page(profile, GroupMembership.NONE))
  await advanceTime(100)
  expect(screen.getAllByTestId(/^groupRep-/)).toHaveLength(12)
  expect(screen.getAllByTestId(/^GroupPage_UpcomingEvent-/)).toHaveLength(6)
  expect(screen.getByText('10 active members')).toBeOnTheScreen()

  await rerender(page({metrics: {countActiveMembers: 9}}, GroupMembership.NONE))
  expect(screen.queryByText(/active member/)).toBeNull()
})

it('opens the group after payment, once the membership has arrived', async () => {
  const {rerender} = await render(page({}, GroupMembership.NONE))
  await act(async () => mockPaywall.onComplete?.())
  await advanceTime(5000)
  expect(goToGroup_Members).not.toHaveBeenCalled()
  await rerender(page({}, GroupMembership.MEMBER))
  await advanceTime(2000)
  expect(goToGroup_Members).toHaveBeenCalledWith('run')
})

it('still offers an invitation that the user has closed, until it is answered', async () => {
  client.setQueryData(['personalInvite', 'i1'], {communityId: 'run', inviteId: 'i1'})
  shownInvites.add('i1')
  store.dispatch(UserSettingsChanged({personalInviteIds: {i1: true}}))
  await render(page({}, GroupMembership.NONE))
  const offeredInvite = () => jest.mocked(JoinNowButton).mock.lastCall?.[0].invite?.inviteId
  expect(offeredInvite()).toBe('i1')
  await act(async () => store.dispatch(UserSettingsChanged({})))
  expect(offeredInvite()).toBeUndefined()
})

it('opens an invitation that arrives while the user is on another screen once they return', async () => {
  client.setQueryData(['personalInvite', 'i2'], {communityId: 'run', inviteId: 'i2'})
  store.dispatch(UserSettingsChanged({personalInviteIds: {i2: true}}))
  const screenOfPage = (isInView: boolean) => (
    <ScreenInViewContext value={isInView}>{page({}, GroupMembership.NONE)}</ScreenInViewContext>
  )
  const {rerender} = await render(screenOfPage(false))
  expect(goToDeepLink).not.toHaveBeenCalled()
  await rerender(screenOfPage(true))
  expect(goToDeepLink).toHaveBeenCalledWith('/invite/i2')
})
