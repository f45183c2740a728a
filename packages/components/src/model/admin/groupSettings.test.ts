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

it('holds each event once and in the order of time, however late it comes', async () => {
  const {dispatch, getState} = start()
  const happen = (id: string, timestamp: number) =>
    backEnd.world.database.write({
      [`communityAdminMetrics/${group}/rawEvents/${id}`]: {
        timestamp,
        type: 'paidMembershipStarted',
        userId: 'sample-member',
      },
    })
  const held = () => selectActiveCommunityAdminMetricEvents(getState()).map(({id}) => id)
  const follow = () => dispatch(GroupSettingsFirebase.CommunityAdminMetricEventsListener(group))
  const until = async (id: string) => {
    while (!held().includes(id)) await new Promise(resolve => setTimeout(resolve, 10))
  }

  await follow()
  expect(selectActiveCommunityAdminMetricEventsLoaded(getState())).toBe(true)
  happen('newest', 3000)
  await until('newest')
  happen('late', 2000)
  await until('late')
  expect(held()).toEqual(['late', 'newest'])

  CleanUpAllSharedListeners()
  dispatch(AppColdStart())
  expect(selectActiveCommunityAdminMetricEventsLoaded(getState())).toBe(false)
  happen('twin', 3000)
  await follow()
  expect(held()).toEqual(['late', 'newest', 'twin'])
})

it('counts who has answered a question, and keeps answers that have not changed', () => {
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
