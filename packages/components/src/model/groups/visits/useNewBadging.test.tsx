import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {CommunityImpressionMetricsLoaded} from '@/model/analytics/userEventsSlice'
import {SignedInAction, SignedOutAction} from '@/model/auth/authActions'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {ActiveCommunityChanged} from '../groupsActions'
import {useCountVisits} from './lastVisits'
import {useNewBadging} from './useNewBadging'

const written: string[] = []
jest.mock('@/model/data/database/getServerTimestamp', () => ({
  getServerTimestamp: async () => Date.now(),
}))
jest.mock('@/model/analytics/waitForRender', () => ({waitForRender: async () => {}}))
jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({ref: (path: string) => ({update: async () => written.push(path)})}),
}))

beforeEach(() => {
  written.length = 0
})

const lastVisit = Date.now() - 60_000
const requests = [
  {creationTimestamp: lastVisit - 1, prospectiveUserId: 'old'},
  {creationTimestamp: lastVisit + 1, prospectiveUserId: 'fresh'},
]

const startStore = () =>
  configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })

const openTab = (store: ReturnType<typeof startStore>) =>
  renderHook(
    () => {
      useCountVisits('members', 'run', true)
      return useNewBadging({allContent: requests, communityId: 'run', screen: 'members'})
    },
    {wrapper: ({children}) => <Provider store={store}>{children}</Provider>},
  )

const loadVisits = (lastTimestamp: number) =>
  CommunityImpressionMetricsLoaded({
    communityId: 'run',
    metrics: {MembersScreen: {count: 1, lastTimestamp}},
  })

it('marks items that were created since the previous visit, until they are opened', async () => {
  const store = startStore()
  store.dispatch(SignedInAction('ann'))
  store.dispatch(ActiveCommunityChanged('run'))
  const {result} = await openTab(store)
  expect([...result.current.newContentIds]).toEqual([])
  expect(written).toEqual([])

  await act(async () => store.dispatch(loadVisits(lastVisit)))
  expect(written).toHaveLength(1)
  await act(async () => store.dispatch(loadVisits(Date.now())))
  expect([...result.current.newContentIds]).toEqual(['fresh'])

  jest.useFakeTimers()
  await act(async () => {
    result.current.clearNewBadge('fresh')
    jest.advanceTimersByTime(2000)
  })
  jest.useRealTimers()
  expect([...result.current.newContentIds]).toEqual([])
})

it('records no visit to a group while the previous group’s tab is still visible', async () => {
  const store = startStore()
  store.dispatch(SignedInAction('cem'))
  for (const communityId of ['run', 'sing']) {
    store.dispatch(CommunityImpressionMetricsLoaded({communityId, metrics: {}}))
  }
  const {rerender} = await renderHook(
    (tab: {communityId: string; isFocused: boolean}) =>
      useCountVisits('members', tab.communityId, tab.isFocused),
    {
      initialProps: {communityId: 'run', isFocused: true},
      wrapper: ({children}) => <Provider store={store}>{children}</Provider>,
    },
  )
  const countVisitsToNewGroup = () => written.filter(path => path.includes('/cem/sing/')).length
  await rerender({communityId: 'sing', isFocused: true})
  expect(countVisitsToNewGroup()).toBe(0)
  await rerender({communityId: 'sing', isFocused: false})
  await rerender({communityId: 'sing', isFocused: true})
  expect(countVisitsToNewGroup()).toBe(1)
})

it('uses the last visit of the signed-in user after switching accounts', async () => {
  const store = startStore()
  store.dispatch(SignedOutAction('nobody'))
  store.dispatch(SignedInAction('ben'))
  store.dispatch(ActiveCommunityChanged('run'))
  store.dispatch(loadVisits(lastVisit - 10))
  const {result} = await openTab(store)
  expect([...result.current.newContentIds]).toEqual(['old', 'fresh'])
})
