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

/** All requests, by the listener that told of them: the store leaves out those of members. */
const lastProspects = new WeakMap<ListenerEntry, Prospects>()

/** What those who run a group do with it. */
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
            const list = Listeners.COMMUNITY_PROSPECTS[communityId]
            if (list) lastProspects.set(list, prospects)
            dispatch(CommunityProspectsLoaded({communityId, prospects}))
            for (const userId of Object.keys(prospects)) dispatch(listenForUserProfile(userId))
          },
        },
      ),

  /** Whoever was still taken for a member when they asked to join is among those who ask now. */
  RefreshProspects:
    (communityId: string, formerMemberIds: readonly string[]): AppThunk =>
    dispatch => {
      const list = Listeners.COMMUNITY_PROSPECTS[communityId]
      const prospects = list && lastProspects.get(list)
      if (prospects && formerMemberIds.some(userId => userId in prospects)) {
        dispatch(CommunityProspectsLoaded({communityId, prospects}))
      }
    },

  /** Removes somebody else: without an id the back end would take it for oneself. */
  RemoveMember: async ({
    communityId,
    joinTimestamp,
    logger,
    memberId,
  }: {
    communityId: string
    /** Which membership is meant: they may be let in again before this arrives. */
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

  /** `asRead`: the changed settings as they were. */
  UpdateCommunitySettings: async (
    communityId: string,
    settings: CommunitySettings,
    asRead: CommunitySettings,
  ) => {
    if (!communityId) return
    await writeIfUnchanged(databasePath`/communities/${communityId}/settings`, settings, asRead)
  },
}
