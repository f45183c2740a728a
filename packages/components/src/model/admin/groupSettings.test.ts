import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {SignedInAction} from '@/model/auth/authActions'
import {CleanUpAllSharedListeners} from '@/model/data/database/Listeners'
import {signInLeader, startTestBackEnd} from '@/model/data/testBackEnd'
import {ActiveCommunityChanged, IcebreakerResponsesChanged} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {AppColdStart} from '@/model/store/appActions'
import type {RootState} from '@/model/store/RootState'
import {GroupSettingsFirebase} from './GroupSettingsFirebase'
import {
  selectActiveCommunityAdminMetricEvents,
  selectActiveCommunityAdminMetricEventsLoaded,
  selectIcebreakerResponseCounts,
} from './groupSettingsSelectors'

/** A group without any paid membership. */
const group = 'sample-runners'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())
afterEach(CleanUpAllSharedListeners)

const start = () => {
  const store = configureStore({
    middleware: getDefault => getDefault({immutableCheck: false, serializableCheck: false}),
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(SignedInAction('sample-leader'))
  store.dispatch(ActiveCommunityChanged(group))
  return store
}

it('stores each event once and sorts by timestamp, even if events arrive late', async () => {
  const {dispatch, getState} = start()
  const addEvent = (id: string, timestamp: number) =>
    backEnd.world.database.write({
      [`communityAdminMetrics/${group}/rawEvents/${id}`]: {
        timestamp,
        type: 'paidMembershipStarted',
        userId: 'sample-member',
      },
    })
  const getEventIds = () => selectActiveCommunityAdminMetricEvents(getState()).map(({id}) => id)
  const attachListener = () =>
    dispatch(GroupSettingsFirebase.CommunityAdminMetricEventsListener(group))
  const until = async (id: string) => {
    while (!getEventIds().includes(id)) await new Promise(resolve => setTimeout(resolve, 10))
  }

  await attachListener()
  expect(selectActiveCommunityAdminMetricEventsLoaded(getState())).toBe(true)
  addEvent('newest', 3000)
  await until('newest')
  addEvent('late', 2000)
  await until('late')
  expect(getEventIds()).toEqual(['late', 'newest'])

  CleanUpAllSharedListeners()
  dispatch(AppColdStart())
  expect(selectActiveCommunityAdminMetricEventsLoaded(getState())).toBe(false)
  addEvent('twin', 3000)
  await attachListener()
  expect(getEventIds()).toEqual(['late', 'newest', 'twin'])
})

it('counts answers by question, and keeps the result if no answer has changed', () => {
  const {dispatch, getState} = start()
  const answers = () => ({
    ann: {pet: {valueString: 'A cat'}, town: {valueString: ''}},
    bo: {pet: {valueString: 'None'}},
    cy: {},
  })
  dispatch(IcebreakerResponsesChanged({communityId: group, responses: answers()}))
  const counts = selectIcebreakerResponseCounts(getState(), group)
  expect(counts).toEqual({pet: 2, town: 1})
  dispatch(IcebreakerResponsesChanged({communityId: group, responses: answers()}))
  expect(selectIcebreakerResponseCounts(getState(), group)).toBe(counts)
})
