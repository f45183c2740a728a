import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import {Listeners, rememberSession} from '@/model/data/database/Listeners'
import {FirebaseServerIncrement, FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import type {AppDispatch, AppThunk} from '@/model/store/thunk'
import {untilAnswered} from './untilAnswered'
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

/** Nobody waits for a counter or hears that it failed. */
const write = async (path: () => string) => {
  try {
    await FirebaseDatabase()
      .ref(path())
      .update({count: FirebaseServerIncrement(1), lastTimestamp: FirebaseServerTimestamp()})
  } catch {
    // The counter stays one behind.
  }
}

const raise =
  (
    pathFor: (userId: string) => string,
    showInStore?: (dispatch: AppDispatch, timestamp: number) => void,
  ): CounterThunk =>
  async (dispatch, getState) => {
    const userId = selectActiveUserId(getState())
    // The screens that a sign-out closes would count their last moments.
    if (!userId || getState().auth.authState === 'SIGNING_OUT') return
    const isSameSession = rememberSession()
    await untilAnswered()
    // Whoever has signed out since may write no more.
    if (!isSameSession()) return
    void write(() => pathFor(userId))
    if (!showInStore) return
    const timestamp = await getServerTimestamp()
    // Whoever signs in meanwhile doesn't inherit it.
    if (isSameSession()) showInStore(dispatch, timestamp)
  }

const nothing: CounterThunk = async () => undefined

export const IncrementUserImpression = (event: string) =>
  event
    ? raise(
        userId => databasePath`/userImpressions/${userId}/${event}`,
        (dispatch, timestamp) => dispatch(UserImpressionHappened({event, timestamp})),
      )
    : nothing

/** The listener brings the new value to the store. */
export const IncrementUserInteraction = (event: string) =>
  event ? raise(userId => databasePath`/userInteractions/${userId}/${event}`) : nothing

export const IncrementCommunityImpression = (communityId: string, event: string) =>
  communityId && event
    ? raise(
        userId => databasePath`/userImpressionsByCommunity/${userId}/${communityId}/${event}`,
        (dispatch, timestamp) =>
          dispatch(CommunityImpressionHappened({communityId, event, timestamp})),
      )
    : nothing

export const IncrementCommunityInteraction = (communityId: string, event: string) =>
  communityId && event
    ? raise(
        userId => databasePath`/userInteractionsByCommunity/${userId}/${communityId}/${event}`,
        (dispatch, timestamp) =>
          dispatch(CommunityInteractionHappened({communityId, event, timestamp})),
      )
    : nothing

export const LoadUserImpressionMetrics =
  (userId: string): AppThunk<Promise<void>> =>
  async dispatch => {
    if (!userId) return
    const isSameSession = rememberSession()
    try {
      const counters = FirebaseDatabase().ref(databasePath`/userImpressions/${userId}`)
      const metrics = (await counters.once('value')).val<Counters>() ?? {}
      // Whoever signs in meanwhile doesn't inherit them.
      if (isSameSession()) dispatch(UserImpressionMetricsLoaded(metrics))
    } catch {
      // Without the counters nothing that depends on them is shown.
    }
  }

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
  Listeners[kind][communityId]?.off?.()
  delete Listeners[kind][communityId]
}

export const DetachCommunityImpressionsListener = (communityId: string) =>
  detach('COMMUNITY_IMPRESSIONS', communityId)

export const DetachCommunityInteractionsListener = (communityId: string) =>
  detach('COMMUNITY_INTERACTIONS', communityId)
