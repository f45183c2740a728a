import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {rememberSession} from '@/model/data/database/Listeners'
import {loadAndSubscribe} from '@/model/data/database/loadAndSubscribe'
import type {IcebreakerResponses} from '@/model/groups/communityRecords'
import {IcebreakerResponsesChanged} from '@/model/groups/groupsActions'
import type {AppThunk} from '@/model/store/thunk'
import {
  CommunityAdminMetricEventsLoaded,
  OneCommunityAdminMetricEventLoaded,
} from './groupSettingsActions'
import {
  type GroupSettingsRootState,
  selectAllCommunityAdminMetricEvents,
} from './groupSettingsSelectors'
import type {GroupMetricEvent} from './metrics/GroupMetricEvent'

const database = FirebaseDatabase

/** What only those who lead a group read of it. */
export const GroupSettingsFirebase = {
  /** Events already held are never read again. */
  CommunityAdminMetricEventsListener:
    (communityId: string): AppThunk<Promise<void>, GroupSettingsRootState> =>
    (dispatch, getState) =>
      loadAndSubscribe<GroupMetricEvent>('COMMUNITY_ADMIN_METRICS', communityId, {
        list: () => database().ref(databasePath`/communityAdminMetrics/${communityId}/rawEvents`),
        onAdded: (id, event) =>
          dispatch(OneCommunityAdminMetricEventLoaded({communityId, event: {...event, id}})),
        onLoaded: events => dispatch(CommunityAdminMetricEventsLoaded({communityId, events})),
        orderedBy: 'timestamp',
        // From the newest one on, not after it: another may have come in the same instant.
        start: () => {
          const held = Object.values(
            selectAllCommunityAdminMetricEvents(getState())[communityId] ?? {},
          )
          return held.reduce((newest, {timestamp = 0}) => Math.max(newest, timestamp), 0)
        },
      }),

  /** What all members have answered to the group's questions, read anew at each call. */
  LoadAllMemberFieldResponsesForCommunity:
    (communityId: string): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!communityId) return
      const isSameSession = rememberSession()
      try {
        const snapshot = await database()
          .ref(databasePath`/memberFieldResponses/${communityId}`)
          .once('value')
        if (!isSameSession()) return
        const responses = snapshot.val<Record<string, IcebreakerResponses>>() ?? {}
        dispatch(IcebreakerResponsesChanged({communityId, responses}))
      } catch {
        // The editor shows the answers that were known before.
      }
    },
}
