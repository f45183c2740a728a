import type {QueryClient} from '@tanstack/react-query'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import {createSessionCheck} from '@/model/data/database/Listeners'
import {loadAndSubscribe} from '@/model/data/database/loadAndSubscribe'
import {
  InvalidateCommunityEventsQuery,
  InvalidateEventLists,
  InvalidateEventQueries,
} from '@/model/events/queries/invalidateEvents'
import type {AppThunk} from '@/model/store/thunk'
import {
  type CommunitiesRootState,
  selectCommunityLastDeletionTimestamp,
} from './communitiesSelectors'
import {CommunityFirebase} from './CommunityFirebase'
import type {CommunityDeletionRecord} from './communityRecords'
import {CommunityDeletionsFollowed, CommunityScopedDeletionsLoaded} from './groupsActions'

const inTimeOrder = (deletions: Record<string, CommunityDeletionRecord>) =>
  Object.fromEntries(
    Object.entries(deletions).sort(
      ([, {timestamp: one = 0}], [, {timestamp: other = 0}]) => one - other,
    ),
  )

/** Removes data from the device that was deleted from a group since the last session, and from now on. */
export const AttachCommunityScopedDeletionsListener =
  (
    communityId: string,
    queryClient: QueryClient,
  ): AppThunk<Promise<void>, AuthRootState & Pick<CommunitiesRootState, 'communities'>> =>
  (dispatch, getState) => {
    // A member who becomes inactive is deleted for the others, but still needs their own record.
    const store = (loaded: Record<string, CommunityDeletionRecord>) => {
      const userId = selectActiveUserId(getState())
      const deletions = Object.fromEntries(
        Object.entries(loaded).filter(([, {memberId}]) => !memberId || memberId !== userId),
      )
      dispatch(CommunityScopedDeletionsLoaded({communityId, deletions}))
      const formerMemberIds = Object.values(deletions).flatMap(({memberId, type}) =>
        type === 'MEMBER' && memberId ? memberId : [],
      )
      dispatch(CommunityFirebase.RefreshProspects(communityId, formerMemberIds))
    }

    const refreshEvent = (
      {eventId = '', type}: CommunityDeletionRecord,
      refreshLists: () => void,
    ) => {
      if (type !== 'EVENT') return
      refreshLists()
      InvalidateEventQueries(queryClient, eventId)
    }

    /** On the first load of a group, the device has no deleted data, so only later deletions matter. */
    const startAtCurrentTime = async () => {
      const isSameSession = createSessionCheck()
      const timestamp = await getServerTimestamp()
      if (isSameSession()) {
        dispatch(CommunityDeletionsFollowed({communityId, timestamp}))
      }
      return timestamp
    }

    return loadAndSubscribe<CommunityDeletionRecord>('COMMUNITY_DELETIONS', communityId, {
      list: () => FirebaseDatabase().ref(databasePath`/deletions/communityScoped/${communityId}`),
      onChanged: deletions => {
        store(inTimeOrder(deletions))
        for (const deletion of Object.values(deletions)) {
          refreshEvent(deletion, () => InvalidateEventLists(queryClient, communityId))
        }
      },
      onLoaded: loaded => {
        const deletions = inTimeOrder(loaded)
        if (!Object.keys(deletions).length) return
        for (const deletion of Object.values(deletions)) {
          refreshEvent(deletion, () => InvalidateCommunityEventsQuery(queryClient, communityId))
        }
        store(deletions)
      },
      orderedBy: 'timestamp',
      start: async () =>
        1 +
        (selectCommunityLastDeletionTimestamp(getState())[communityId] ??
          (await startAtCurrentTime())),
    })
  }
