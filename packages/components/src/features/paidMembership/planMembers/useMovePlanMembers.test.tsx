import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {use} from 'react'
import {Provider} from 'react-redux'
import {ActiveCommunityChanged, CommunityMembersLoaded} from '@/model/groups/groupsActions'
import {
  StripeSubscriptionsLoaded_ByGroup,
  StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup,
} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import {
  MembershipPlanMembersContext,
  MembershipPlanMembersContextProvider,
} from './MembershipPlanMembersContext'
import {useMovePlanMembers} from './useMovePlanMembers'

const mockWrite = jest.fn()
jest.mock('@/model/data/database/writeIfUnchanged', () => ({
  writeIfUnchanged: async (path: string, values: object) => mockWrite(path, values),
}))

it('moves the selected members who are still in the group, and on the plan, in which they were selected', async () => {
  const store = configureStore({reducer: rootReducer})
  store.dispatch(ActiveCommunityChanged('run'))
  store.dispatch(CommunityMembersLoaded({communityId: 'run', members: {ann: {}, cho: {}}}))
  const subscription = {priceId: 'basic', status: 'active'}
  const map = {ann: subscription, ben: subscription, cho: subscription}
  store.dispatch(StripeSubscriptionsLoaded_ByGroup({communityId: 'run', map}))
  const {result} = await renderHook(
    () => ({move: useMovePlanMembers(), setState: use(MembershipPlanMembersContext)[1]}),
    {
      wrapper: ({children}) => (
        <Provider store={store}>
          <MembershipPlanMembersContextProvider planId="basic">
            {children}
          </MembershipPlanMembersContextProvider>
        </Provider>
      ),
    },
  )
  await act(async () =>
    result.current.setState(state => ({...state, selectedUserIds: new Set(['ann', 'ben', 'cho'])})),
  )
  // Another leader moves one of them.
  await act(async () =>
    store.dispatch(
      StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForGroup({
        communityId: 'run',
        map: {cho: 'silver'},
      }),
    ),
  )
  // A notification has opened another group behind the list of plans.
  await act(async () => store.dispatch(ActiveCommunityChanged('garden')))
  await act(() => result.current.move({id: 'gold'}))
  expect(mockWrite).toHaveBeenCalledWith('/stripe/subscriptions/membershipPlanAssignments/run', {
    ann: 'gold',
  })
})
