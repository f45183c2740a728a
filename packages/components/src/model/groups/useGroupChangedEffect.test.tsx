import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {attachListener} from '@/model/data/database/attachListener'
import {Listeners} from '@/model/data/database/Listeners'
import {MyContactsByGroupQueryKey} from '@/model/invites/contacts/useMyContactsByGroupQuery'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import type {CommunityMemberRecord} from './communityRecords'
import {ActiveCommunityChanged, OneCommunityMemberUpdated} from './groupsActions'
import {CommunityStateQueryKey} from './useCommunityStateQuery'
import {useGroupChangedEffect} from './useGroupChangedEffect'

const steps: string[] = []

jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: jest.fn(),
}))
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
jest.mock('@/model/data/database/getServerTimestamp', () => ({getServerTimestamp: async () => 1}))
jest.mock('@/model/data/database/FirebaseDatabase', () => {
  const reference = (path: string) => ({
    once: () => new Promise(() => undefined),
    orderByChild: () => reference(path),
    startAt: () => reference(path),
    update: async () => void steps.push(`count ${path.split('/')[3]}`),
  })
  return {FirebaseDatabase: () => ({ref: reference})}
})

const client = createQueryClient()
afterEach(() => clearQueryCache(client))

it('detaches the previous group before it attaches the next one, and refetches the user’s permissions', async () => {
  jest.mocked(attachListener).mockImplementation((registry, kind, key) => {
    if (registry[kind][key]) return
    registry[kind][key] = {off: () => steps.push(`detach ${kind} ${key}`)}
    steps.push(`attach ${kind} ${key}`)
  })
  const fetchState = jest.mocked(FirebaseFunctionsCallable).mockResolvedValue({data: {}})
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(SignedInAction('me'))
  store.dispatch(UserSettingsChanged({communities: {run: true, walk: true}}))
  store.dispatch(ActiveCommunityChanged('run'))
  client.setQueryData(CommunityStateQueryKey('walk'), {})
  const {unmount} = await renderHook(() => useGroupChangedEffect(), {
    wrapper: ({children}) => (
      <QueryClientProvider client={client}>
        <Provider store={store}>{children}</Provider>
      </QueryClientProvider>
    ),
  })
  expect(Listeners.COMMUNITY_DELETIONS).toEqual({})
  await waitFor(() => expect(steps).toContain('count run'))
  steps.length = 0
  fetchState.mockClear()

  await act(async () => store.dispatch(ActiveCommunityChanged('walk')))
  await waitFor(() => expect(steps).toContain('count walk'))
  expect(steps).toEqual([
    'detach COMMUNITY_IMPRESSIONS run',
    'detach COMMUNITY_INTERACTIONS run',
    'attach COMMUNITY_MEMBER_METRICS_FOR_USER walk',
    'attach ACTIVE_COMMUNITY_MEMBER walk',
    'attach COMMUNITIES walk',
    'attach COMMUNITY_PROFILES walk',
    'attach ESIGN_DOCUMENTS walk',
    'attach STRIPE_SUBSCRIPTIONS_MEMBERSHIP_PLAN_ASSIGNMENTS_FOR_ACTIVE_USER walk',
    'attach STRIPE_SUBSCRIPTIONS_MEMBERSHIP_STATUS_FOR_ACTIVE_USER walk',
    'attach PHOTOS_COMMUNITY_ALBUMS walk',
    'attach COMMUNITY_IMPRESSIONS walk',
    'attach COMMUNITY_INTERACTIONS walk',
    'count run',
    'count walk',
  ])
  expect(fetchState.mock.calls).toMatchObject([[{payload: {communityId: 'walk'}}]])

  const updateOwnMember = (member: CommunityMemberRecord) =>
    act(async () =>
      store.dispatch(OneCommunityMemberUpdated({communityId: 'walk', member, userId: 'me'})),
    )
  await updateOwnMember({fullName: 'Me'})
  expect(Listeners.COMMUNITY_DELETIONS).toHaveProperty('walk')
  expect(fetchState).toHaveBeenCalledTimes(1)
  for (const [times, isLead] of [true, false].entries()) {
    await updateOwnMember({fullName: 'Me', isLead})
    await waitFor(() => expect(fetchState).toHaveBeenCalledTimes(times + 2))
  }

  // The second change needs another request, because the response to the first may lack it.
  fetchState.mockReturnValue(new Promise(() => undefined))
  for (const rolesChangedAt of [1, 2]) {
    const settings = {communities: {run: true, walk: true}, rolesChangedAt}
    await act(async () => store.dispatch(UserSettingsChanged(settings)))
    await waitFor(() => expect(fetchState).toHaveBeenCalledTimes(rolesChangedAt + 3))
  }

  // Members also see the contacts who hide the group on their profile.
  const contactsKey = MyContactsByGroupQueryKey('swim')
  client.setQueryData(contactsKey, {})
  const communities = {run: true, swim: true, walk: true}
  await act(async () => store.dispatch(UserSettingsChanged({communities})))
  expect(client.getQueryState(contactsKey)?.isInvalidated).toBe(true)
  await unmount()
})
