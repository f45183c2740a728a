/*
 * Counts what a user sees and does, in the database and for some counters also directly in the
 * store. The Increment thunks share one helper, which waits for rendering, writes to the database
 * and then updates the store if it was told how. The Load and Attach thunks work in the other
 * direction and copy stored counters into the store. Thunks that wait check afterwards that the
 * session in which they started is still running.
 */
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import {Listeners, createSessionCheck} from '@/model/data/database/Listeners'
import {FirebaseServerIncrement, FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import type {AppDispatch, AppThunk} from '@/model/store/thunk'
import {waitForRender} from './waitForRender'
import {
  CommunityImpressionHappened,
  CommunityImpressionMetricsLoaded,
  CommunityInteractionHappened,
  CommunityInteractionMetricsLoaded,
  type Counters,
  UserImpressionHappened,
  UserImpressionMetricsLoaded,
  UserInteractionsLoaded,
} from './userEventsSlice'

type CounterThunk = AppThunk<Promise<void>, AuthRootState>

/** Failures are ignored: counters aren't worth an error message or a retry. */
const incrementCounter = async (path: () => string) => {
  // The path is a function so that it is built inside this block. An error while building it is
  // then ignored like a failed write.
  try {
    // The server adds 1 to its own value, so simultaneous increments all count: two of them take 3
    // to 5.
    await FirebaseDatabase()
      .ref(path())
      .update({count: FirebaseServerIncrement(1), lastTimestamp: FirebaseServerTimestamp()})
  } catch {
    // The counter misses one increment.
  }
}

const increment =
  (
    pathFor: (userId: string) => string,
    updateStore?: (dispatch: AppDispatch, timestamp: number) => void,
  ): CounterThunk =>
  async (dispatch, getState) => {
    // Read once at the start, so the count goes to the user who was active when the event
    // happened.
    const userId = selectActiveUserId(getState())
    // Screens that close during a sign-out would count a visit.
    if (!userId || getState().auth.authState === 'SIGNING_OUT') return
    // Must come before the first await. A check created later would accept the session of the next
    // user.
    const isSameSession = createSessionCheck()
    await waitForRender()
    // After a sign-out the database refuses the write.
    if (!isSameSession()) return
    // Not awaited, so a slow connection doesn't delay the store. The promise can't reject, because
    // incrementCounter catches its errors.
    void incrementCounter(() => pathFor(userId))
    if (!updateStore) return
    // The store gets server time, like the database, so that its timestamps can be compared with
    // loaded ones.
    const timestamp = await getServerTimestamp()
    // The store may belong to another user by now.
    if (isSameSession()) updateStore(dispatch, timestamp)
  }

/**
 * Has the type of a real counter thunk, so callers can dispatch and await the result without
 * checking the names first.
 */
const doNothing: CounterThunk = async () => undefined

/**
 * Updates the store itself, so the new count is there without a listener or another load.
 */
export const IncrementUserImpression = (event: string) =>
  event
    ? increment(
        userId => databasePath`/userImpressions/${userId}/${event}`,
        (dispatch, timestamp) => dispatch(UserImpressionHappened({event, timestamp})),
      )
    : doNothing

/** Updates only the database. The listener then updates the store. */
export const IncrementUserInteraction = (event: string) =>
  event ? increment(userId => databasePath`/userInteractions/${userId}/${event}`) : doNothing

/**
 * Both names are needed, since each is a level of the path.
 */
export const IncrementCommunityImpression = (communityId: string, event: string) =>
  communityId && event
    ? increment(
        userId => databasePath`/userImpressionsByCommunity/${userId}/${communityId}/${event}`,
        (dispatch, timestamp) =>
          dispatch(CommunityImpressionHappened({communityId, event, timestamp})),
      )
    : doNothing

export const IncrementCommunityInteraction = (communityId: string, event: string) =>
  communityId && event
    ? increment(
        userId => databasePath`/userInteractionsByCommunity/${userId}/${communityId}/${event}`,
        (dispatch, timestamp) =>
          dispatch(CommunityInteractionHappened({communityId, event, timestamp})),
      )
    : doNothing

export const LoadUserImpressionMetrics =
  (userId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    if (!userId) return
    const isSameSession = createSessionCheck()
    try {
      const counters = FirebaseDatabase().ref(databasePath`/userImpressions/${userId}`)
      // A user without counters has null here. The empty object lets the action go out all the
      // same.
      const metrics = (await counters.once('value')).val<Counters>() ?? {}
      // The store may belong to another user by now.
      if (isSameSession()) dispatch(UserImpressionMetricsLoaded(metrics))
    } catch {
      // Hints that depend on the counters stay hidden.
    }
  }

/**
 * The entry is kept under the user id, whereas the two group listeners below use the group id.
 */
export const AttachUserInteractionsListener =
  (userId: string): AppThunk =>
  dispatch =>
    attachListener(
      Listeners,
      'USER_INTERACTIONS',
      userId,
      () => FirebaseDatabase().ref(databasePath`/userInteractions/${userId}`),
      {value: snapshot => dispatch(UserInteractionsLoaded(snapshot.val<Counters>() ?? {}))},
    )

/**
 * The user is part of the path but not of the key, so detaching needs the group id only.
 */
export const AttachCommunityImpressionsListener =
  (userId: string, communityId: string): AppThunk =>
  dispatch => {
    if (!userId) return
    attachListener(
      Listeners,
      'COMMUNITY_IMPRESSIONS',
      communityId,
      () =>
        FirebaseDatabase().ref(databasePath`/userImpressionsByCommunity/${userId}/${communityId}`),
      {
        // Runs once with the current value and again after each change, each time with all
        // counters of the group. A group without counters still dispatches an empty object, which
        // marks it as loaded.
        value: snapshot => {
          const metrics = snapshot.val<Counters>() ?? {}
          dispatch(CommunityImpressionMetricsLoaded({communityId, metrics}))
        },
      },
    )
  }

export const AttachCommunityInteractionsListener =
  (userId: string, communityId: string): AppThunk =>
  dispatch => {
    // Without a user the path would have no owner, so nothing is attached.
    if (!userId) return
    attachListener(
      Listeners,
      'COMMUNITY_INTERACTIONS',
      communityId,
      () =>
        FirebaseDatabase().ref(databasePath`/userInteractionsByCommunity/${userId}/${communityId}`),
      {
        value: snapshot => {
          const metrics = snapshot.val<Counters>() ?? {}
          dispatch(CommunityInteractionMetricsLoaded({communityId, metrics}))
        },
      },
    )
  }

const detach = (kind: 'COMMUNITY_IMPRESSIONS' | 'COMMUNITY_INTERACTIONS', communityId: string) => {
  // A group without a listener is simply skipped, so detaching twice does no harm.
  Listeners[kind][communityId]?.off?.()
  // Removes the entry too, so that the group no longer appears to have a listener.
  delete Listeners[kind][communityId]
}

/**
 * A plain function, not a thunk: it acts as soon as it is called and must not be dispatched.
 */
export const DetachCommunityImpressionsListener = (communityId: string) =>
  detach('COMMUNITY_IMPRESSIONS', communityId)

export const DetachCommunityInteractionsListener = (communityId: string) =>
  detach('COMMUNITY_INTERACTIONS', communityId)
