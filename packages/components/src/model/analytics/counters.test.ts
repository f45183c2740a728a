/*
 * Runs the counter thunks against a test back end and a store that has only the state they need.
 * All tests share the back end and one anonymous user, so counters in the database carry over from
 * test to test, while each store starts empty. Tests that expect no write therefore compare with a
 * value read beforehand.
 */
import {combineReducers, configureStore, createAction, createReducer} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {CleanUpAllSharedListeners} from '@/model/data/database/Listeners'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {databaseClient, signInAnonymously} from '@/model/data/firebaseClients'
import {startTestBackEnd, until} from '@/model/data/testBackEnd'
import {UserJoinedCommunity} from '@/model/groups/groupsActions'
import {AppColdStart} from '@/model/store/appActions'
import type {AppDispatch} from '@/model/store/thunk'
import {
  AttachCommunityImpressionsListener,
  AttachUserInteractionsListener,
  DetachCommunityImpressionsListener,
  IncrementCommunityImpression,
  IncrementUserImpression,
  IncrementUserInteraction,
  LoadUserImpressionMetrics,
} from './counters'
import {
  EventsScreenLastViewedTimestampSelector,
  MembersScreenLastViewedTimestampSelector,
} from './userEventsSelectors'
import {
  CommunityImpressionMetricsLoaded,
  UserEventsReducer,
  UserImpressionMetricsLoaded,
} from './userEventsSlice'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
let userId: string

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  userId = (await signInAnonymously(FirebaseAuth())).user.uid
})

afterAll(async () => {
  databaseClient().app.automaticDataCollectionEnabled = false
  await backEnd.stop()
})

// Listeners are shared by the whole module, so one that stayed attached would keep dispatching to
// the store of a finished test.
afterEach(CleanUpAllSharedListeners)

const UserChanged = createAction<string>('test/UserChanged')

/**
 * The default is read at each call, after beforeAll has set the user id. An empty id means that
 * nobody is signed in.
 */
const startStore = (activeUserId = userId) => {
  const store = configureStore({
    reducer: combineReducers({
      auth: createReducer({activeUserId}, builder =>
        builder.addCase(UserChanged, (_, {payload}) => ({activeUserId: payload})),
      ),
      communities: createReducer({FIELD_ACTIVE_COMMUNITY_ID: 'group'}, () => undefined),
      userEvents: UserEventsReducer,
    }),
  })
  const dispatch: AppDispatch = store.dispatch
  return {dispatch, getState: store.getState}
}

const stored = (path: string) => backEnd.world.database.read(path)

it('counts impressions in the store and the database, and ignores older values from the server', async () => {
  const {dispatch, getState} = startStore()
  // Both run at the same time, and neither may overwrite the other's increment.
  await Promise.all([
    dispatch(IncrementUserImpression('Tip')),
    dispatch(IncrementUserImpression('Tip')),
  ])
  const path = `userImpressions/${userId}/Tip`
  // The thunk doesn't wait for its database write, so the test has to. Object() turns a missing
  // value into an empty object, whose count is undefined.
  await until(() => Object(stored(path)).count === 2)
  expect(stored(path)).toEqual({count: 2, lastTimestamp: expect.any(Number)})
  // Tip arrives with a lower count and an older time than the store has, so the store keeps its
  // own. Other is new to the store and is taken over.
  dispatch(UserImpressionMetricsLoaded({Other: {count: 4}, Tip: {count: 1, lastTimestamp: 5}}))
  const {FIELD_USER_IMPRESSION_METRICS: counters} = getState().userEvents
  expect(counters.Tip?.count).toBe(2)
  expect(counters.Tip?.lastTimestamp).toBeGreaterThan(5)
  expect(counters.Other?.count).toBe(4)
})

it('interactions reach the store through the listener only', async () => {
  const {dispatch, getState} = startStore()
  await dispatch(IncrementUserInteraction('Pressed'))
  // The thunk has finished, but only the listener attached below brings the count to the store.
  expect(getState().userEvents.userInteractions).toEqual({})
  dispatch(AttachUserInteractionsListener(userId))
  await until(() => getState().userEvents.userInteractions.Pressed?.count === 1)
  await dispatch(IncrementUserInteraction('Pressed'))
  await until(() => getState().userEvents.userInteractions.Pressed?.count === 2)
  expect(getState().userEvents.userInteractionsLoaded).toBe(true)
})

it('counts nothing without a user, without a name, or with a name that is no valid key', async () => {
  // Earlier tests have left counters here, so the check is that nothing changes, not that nothing
  // exists.
  const before = JSON.stringify(stored('userImpressions'))
  const {dispatch, getState} = startStore('')
  await dispatch(IncrementUserImpression('Tip'))
  await startStore().dispatch(IncrementUserImpression(''))
  await startStore().dispatch(IncrementUserImpression('a/b'))
  await startStore().dispatch(IncrementCommunityImpression('', 'Tip'))
  expect(getState().userEvents.FIELD_USER_IMPRESSION_METRICS).toEqual({})
  expect(JSON.stringify(stored('userImpressions'))).toBe(before)
})

it('drops pending counts and loads at sign-out', async () => {
  const {dispatch, getState} = startStore()
  const before = stored(`userImpressions/${userId}/Tip/count`)
  // Both are started but not awaited, so they are still under way when the sign-out begins. They
  // have already passed their check for a user, and only the session check can stop them.
  const pending = [
    dispatch(IncrementUserImpression('Tip')),
    dispatch(LoadUserImpressionMetrics(userId)),
  ]
  dispatch(SigningOutAction())
  CleanUpAllSharedListeners()
  // From here on the store belongs to someone else, and a late result would show up in the wrong
  // user's counters.
  dispatch(UserChanged('next'))
  await Promise.all(pending)
  expect(getState().userEvents.FIELD_USER_IMPRESSION_METRICS).toEqual({})
  // A later counter has arrived, so a pending earlier one would have arrived too.
  await startStore().dispatch(IncrementUserImpression('Later'))
  await until(() => stored(`userImpressions/${userId}/Later/count`) === 1)
  expect(stored(`userImpressions/${userId}/Tip/count`)).toBe(before)
})

it('marks a group without counters as loaded until the next start', async () => {
  const {dispatch, getState} = startStore()
  dispatch(AttachCommunityImpressionsListener(userId, 'group'))
  // Nothing was ever counted for this group, so the listener receives null. It must still mark the
  // group as loaded, or a screen would wait forever.
  await until(() => getState().userEvents.userImpressionsByCommunityLoaded.group === true)
  DetachCommunityImpressionsListener('group')
  dispatch(AppColdStart())
  expect(getState().userEvents.userImpressionsByCommunityLoaded).toEqual({})
})

it('a new member sees a week of events as new, and no members as new', () => {
  const {dispatch, getState} = startStore()
  // Rounds to whole hours, so the time that the test itself takes doesn't matter.
  const hoursAgo = (timestamp: number) => Math.round((Date.now() - timestamp) / 3_600_000)
  // Without a stored visit the time falls back to now.
  expect(hoursAgo(EventsScreenLastViewedTimestampSelector(getState()))).toBe(0)
  // A counter from before the user joined. The last check makes sure that joining doesn't erase
  // it.
  const metrics = {TopicsScreen: {count: 9, lastTimestamp: Date.now()}}
  dispatch(CommunityImpressionMetricsLoaded({communityId: 'group', metrics}))
  dispatch(UserJoinedCommunity({communityId: 'group', member: {}, userId}))
  // Joining sets the last visit of the events screen 7 * 24 = 168 hours back, while the members
  // screen below stays at now.
  expect(hoursAgo(EventsScreenLastViewedTimestampSelector(getState()))).toBe(7 * 24)
  expect(hoursAgo(MembersScreenLastViewedTimestampSelector(getState()))).toBe(0)
  expect(getState().userEvents.FIELD_COMMUNITY_IMPRESSION_METRICS.group?.TopicsScreen).toEqual(
    metrics.TopicsScreen,
  )
})
