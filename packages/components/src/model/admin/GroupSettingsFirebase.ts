import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {createSessionCheck} from '@/model/data/database/Listeners'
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

/** Group data that only leaders can read. */
export const GroupSettingsFirebase = {
  /** Loads and listens for new events only; events in the store aren't loaded again. */
  CommunityAdminMetricEventsListener:
    (communityId: string): AppThunk<Promise<void>, GroupSettingsRootState> =>
    (dispatch, getState) =>
      loadAndSubscribe<GroupMetricEvent>('COMMUNITY_ADMIN_METRICS', communityId, {
        list: () => database().ref(databasePath`/communityAdminMetrics/${communityId}/rawEvents`),
        onAdded: (id, event) =>
          dispatch(OneCommunityAdminMetricEventLoaded({communityId, event: {...event, id}})),
        onLoaded: events => dispatch(CommunityAdminMetricEventsLoaded({communityId, events})),
        orderedBy: 'timestamp',
        // Includes the timestamp of the newest event, because other events may have the same one.
        start: () => {
          const existing = Object.values(
            selectAllCommunityAdminMetricEvents(getState())[communityId] ?? {},
          )
          return existing.reduce((newest, {timestamp = 0}) => Math.max(newest, timestamp), 0)
        },
      }),

  /** Loads all members' answers to the group's questions. */
  LoadAllMemberFieldResponsesForCommunity:
    (communityId: string): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!communityId) return
      const isSameSession = createSessionCheck()
      try {
        const snapshot = await database()
          .ref(databasePath`/memberFieldResponses/${communityId}`)
          .once('value')
        if (!isSameSession()) return
        const responses = snapshot.val<Record<string, IcebreakerResponses>>() ?? {}
        dispatch(IcebreakerResponsesChanged({communityId, responses}))
      } catch {
        // The editor shows the answers that were loaded before.
      }
    },
}
