import type {LoggingService} from '@/model/analytics/LoggingService'
import {listenForUserProfile} from '@/model/auth/profiles/listenForUserProfile'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {type ListenerEntry, Listeners} from '@/model/data/database/Listeners'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import type {AppThunk} from '@/model/store/thunk'
import type {CommunityProspectRecord, CommunitySettings} from './communityRecords'
import {CommunityCollabSettingsLoaded, CommunityProspectsLoaded} from './groupsActions'

type Prospects = Record<string, CommunityProspectRecord>

/** All join requests, by the listener that loaded them. The store omits those of members. */
const lastProspects = new WeakMap<ListenerEntry, Prospects>()

/** Operations for the admins of a group. */
export const CommunityFirebase = {
  EventCollabSettingsListener:
    (communityId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'COMMUNITY_COLLAB_SETTINGS',
        communityId,
        () => FirebaseDatabase().ref(databasePath`/eventCollabSettings/${communityId}`),
        {
          value: snapshot => {
            const collabSettings = snapshot.val<Record<string, unknown>>() ?? {}
            dispatch(CommunityCollabSettingsLoaded({collabSettings, communityId}))
          },
        },
      ),

  ProspectsListener:
    (communityId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'COMMUNITY_PROSPECTS',
        communityId,
        () => FirebaseDatabase().ref(databasePath`/communityProspects/${communityId}`),
        {
          value: snapshot => {
            const prospects = snapshot.val<Prospects>() ?? {}
            const listener = Listeners.COMMUNITY_PROSPECTS[communityId]
            if (listener) lastProspects.set(listener, prospects)
            dispatch(CommunityProspectsLoaded({communityId, prospects}))
            for (const userId of Object.keys(prospects)) dispatch(listenForUserProfile(userId))
          },
        },
      ),

  /**
   * Loads the join requests into the store again when members have left: the store had ignored the requests
   * of former members who want to rejoin.
   */
  RefreshProspects:
    (communityId: string, formerMemberIds: readonly string[]): AppThunk =>
    dispatch => {
      const listener = Listeners.COMMUNITY_PROSPECTS[communityId]
      const prospects = listener && lastProspects.get(listener)
      if (prospects && formerMemberIds.some(userId => userId in prospects)) {
        dispatch(CommunityProspectsLoaded({communityId, prospects}))
      }
    },

  /** Removes another member. The back end would take a missing id for the signed-in user's. */
  RemoveMember: async ({
    communityId,
    joinTimestamp,
    logger,
    memberId,
  }: {
    communityId: string
    /** Identifies the membership, in case the member has left and rejoined meanwhile. */
    joinTimestamp?: number
    logger: LoggingService
    memberId: string
  }) => {
    if (!communityId || !memberId) throw new Error('communityId and memberId are required')
    await FirebaseFunctionsCallable({
      logger,
      name: 'api-remove',
      payload: {
        asRead: {joinTimestamp},
        communityId,
        memberUserId: memberId,
        type: 'communityMember',
      },
    })
  },

  UpdateCommunitySettings: async (
    communityId: string,
    settings: CommunitySettings,
    baseValues: CommunitySettings,
  ) => {
    if (!communityId) return
    await writeIfUnchanged(databasePath`/communities/${communityId}/settings`, settings, baseValues)
  },
}
