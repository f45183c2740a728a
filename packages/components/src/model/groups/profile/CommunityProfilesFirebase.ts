import type {QueryClient} from '@tanstack/react-query'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import {InvalidateEventLists} from '@/model/events/queries/invalidateEvents'
import type {AppThunk} from '@/model/store/thunk'
import {type CommunitiesRootState, selectAllCommunityProfiles} from '../communitiesSelectors'
import {CommunityProfileLoaded, CommunityProfileUpdated} from '../groupsActions'
import {CommunityStateQueryKey} from '../useCommunityStateQuery'
import type {CommunityProfileRecord} from './communityProfileRecord'

type ProfilesRootState = Pick<CommunitiesRootState, 'communityProfiles'>

const reference = (communityId: string) =>
  FirebaseDatabase().ref(databasePath`/communityProfiles/${communityId}`)

/** What anybody may see of a group. */
export const CommunityProfilesFirebase = {
  AttachCommunityProfileListener:
    (communityId: string, queryClient: QueryClient): AppThunk<void, ProfilesRootState> =>
    (dispatch, getState) => {
      let lastSeen: CommunityProfileRecord | undefined =
        selectAllCommunityProfiles(getState())[communityId]
      attachListener(Listeners, 'COMMUNITY_PROFILES', communityId, () => reference(communityId), {
        value: snapshot => {
          const profile = snapshot.val<CommunityProfileRecord>()
          if (!profile) return
          if (lastSeen?.latestEventCreationTimestamp !== profile.latestEventCreationTimestamp) {
            InvalidateEventLists(queryClient, communityId)
          }
          if (lastSeen && lastSeen.membershipType !== profile.membershipType) {
            // Who need not pay is told with the group's state: nobody is asked to before it is new.
            void queryClient.resetQueries({queryKey: CommunityStateQueryKey(communityId)})
          }
          lastSeen = profile
          dispatch(CommunityProfileLoaded({communityId, profile}))
        },
      })
    },

  Fetch: async (communityId: string) => {
    if (!communityId) throw new Error('communityId is required')
    const snapshot = await reference(communityId).once('value')
    return snapshot.val<CommunityProfileRecord>()
  },

  /** Shows the change at once; a refused one is taken back and fails for the caller. */
  UpdateCommunityProfile:
    (
      communityId: string,
      fields: CommunityProfileRecord,
      asRead: CommunityProfileRecord,
    ): AppThunk<Promise<void>, ProfilesRootState> =>
    async (dispatch, getState) => {
      const profile = () => selectAllCommunityProfiles(getState())[communityId]
      const before = profile()
      dispatch(CommunityProfileUpdated({communityId, profile: fields}))
      const shown = profile()
      const place = (values: object) =>
        Object.entries(values).map(([field, value]) => [
          databasePath`/communityProfiles/${communityId}/${field}`,
          value,
        ])
      const writes = place(fields)
      if (!writes.length) return
      // The group's own record repeats the name; both change or neither.
      if (fields.communityName) {
        writes.push([databasePath`/communities/${communityId}/name`, fields.communityName])
      }
      try {
        await writeIfUnchanged('', Object.fromEntries(writes), Object.fromEntries(place(asRead)))
      } catch (error) {
        // A live profile has been put right by its listener already.
        if (profile() === shown) {
          dispatch(CommunityProfileLoaded({communityId, profile: before ?? {}}))
        }
        throw error
      }
    },
}
