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

/** A group's public profile. */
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
            // The group's state tells whether the user is exempt from paying. Resetting it prevents a paywall
            // based on outdated data.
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

  /** Updates the store optimistically, and reverts it if the write fails. */
  UpdateCommunityProfile:
    (
      communityId: string,
      fields: CommunityProfileRecord,
      baseValues: CommunityProfileRecord,
    ): AppThunk<Promise<void>, ProfilesRootState> =>
    async (dispatch, getState) => {
      const profile = () => selectAllCommunityProfiles(getState())[communityId]
      const before = profile()
      dispatch(CommunityProfileUpdated({communityId, profile: fields}))
      const optimisticProfile = profile()
      const toEntries = (values: object) =>
        Object.entries(values).map(([field, value]) => [
          databasePath`/communityProfiles/${communityId}/${field}`,
          value,
        ])
      const writes = toEntries(fields)
      if (!writes.length) return
      // The group's record also contains the name. Both are written atomically.
      if (fields.communityName) {
        writes.push([databasePath`/communities/${communityId}/name`, fields.communityName])
      }
      try {
        await writeIfUnchanged(
          '',
          Object.fromEntries(writes),
          Object.fromEntries(toEntries(baseValues)),
        )
      } catch (error) {
        // If a listener has updated the profile meanwhile, its value is already correct.
        if (profile() === optimisticProfile) {
          dispatch(CommunityProfileLoaded({communityId, profile: before ?? {}}))
        }
        throw error
      }
    },
}
