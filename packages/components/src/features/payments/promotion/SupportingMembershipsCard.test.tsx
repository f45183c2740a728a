import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Text as MockText} from 'react-native'
import {Portal} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {StripeMembershipStatusLoaded_ForActiveUser} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {TestId} from '@/ui/testIds/TestId'
import {SupportingMembershipsCard} from './SupportingMembershipsCard'

jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({httpsCallable: () => () => new Promise(() => undefined)}),
}))
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
jest.mock('@/features/auth/login/CreateAccountModal', () => ({
  CreateAccountModal: ({onSuccess, visible}: {onSuccess: () => void; visible: boolean}) =>
    visible && <MockText onPress={onSuccess}>Register</MockText>,
}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('invites visitors to support the group once their new account’s membership status has loaded', async () => {
  const client = createQueryClient()
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  const update = (action: UnknownAction) => act(async () => void store.dispatch(action))
  const profile = {
    communityId: 'run',
    membershipPlans: {plan: {active: true, id: 'plan', userVisible: true}},
    membershipType: 'supporting',
  }
  store.dispatch(CommunityProfileLoaded({communityId: 'run', profile}))
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <SafeAreaProvider initialMetrics={metrics}>
          <Portal.Host>
            <SupportingMembershipsCard communityId="run" context="eventDetails" />
          </Portal.Host>
        </SafeAreaProvider>
      </Provider>
    </QueryClientProvider>,
  )
  await fireEvent.press(screen.getByTestId(TestId.GroupSettings_StartMembership))
  await update(SignedInAction('me'))
  await fireEvent.press(screen.getByText('Register'))
  client.setQueryData(CommunityStateQueryKey('run'), {roleBenefits: {}})
  const status = {communityId: 'run', membershipStatus: {status: 'none' as const}, userId: 'me'}
  await update(StripeMembershipStatusLoaded_ForActiveUser(status))
  expect(await screen.findByTestId(TestId.SupportingMembershipPromo_SeeOptions)).toBeTruthy()
})
