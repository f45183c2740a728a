import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {attachListener} from '@/model/data/database/attachListener'
import {FirebaseDatabaseError} from '@/model/data/database/FirebaseDatabaseError'
import {
  ActiveCommunityChanged,
  CommunityProspectsLoaded,
  OneCommunityMemberUpdated,
} from '@/model/groups/groupsActions'
import {
  selectActiveCommunityMembershipPlanRequestUserIds,
  selectActiveCommunityProspectsUserIds,
} from '@/model/members/memberSelectors'
import {StripeSubscriptionsMembershipPlanRequestsLoaded} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {useRequestListeners} from './useRequestListeners'

jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))

it('removes the requests that a former admin still has on the device', async () => {
  const refused = new FirebaseDatabaseError(new Error('Permission denied'))
  jest.mocked(attachListener).mockImplementation((...[, , , , , onError]) => onError?.(refused))
  const communityId = 'run'
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(SignedInAction('me'))
  store.dispatch(ActiveCommunityChanged(communityId))
  for (const userId of ['me', 'ann'])
    store.dispatch(OneCommunityMemberUpdated({communityId, member: {}, userId}))
  const prospects = {ben: {prospectiveUserId: 'ben', status: 'pending'}} as const
  store.dispatch(CommunityProspectsLoaded({communityId, prospects}))
  store.dispatch(StripeSubscriptionsMembershipPlanRequestsLoaded({communityId, map: {ann: 'plan'}}))
  const listRequests = () => [
    ...selectActiveCommunityMembershipPlanRequestUserIds(store.getState()),
    ...selectActiveCommunityProspectsUserIds(store.getState()),
  ]
  expect(listRequests()).toEqual(['ann', 'ben'])
  await renderHook(() => useRequestListeners(communityId), {
    wrapper: ({children}) => <Provider store={store}>{children}</Provider>,
  })
  expect(listRequests()).toEqual([])
})
