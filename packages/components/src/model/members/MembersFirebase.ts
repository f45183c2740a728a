import {partition} from 'es-toolkit/array/partition'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {callAndVerify, readLatest} from '@/model/data/calls/lostResponses'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners, createSessionCheck} from '@/model/data/database/Listeners'
import {
  subscribeToList,
  batchChildren,
  loadAndSubscribe,
} from '@/model/data/database/loadAndSubscribe'
import {RetriableFirebaseListener} from '@/model/data/database/RetriableFirebaseListener'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import {
  selectCommunityHiddenMembersMaxUpdateTimestamp,
  selectCommunityMember,
  selectCommunityMembersMaxUpdateTimestamp,
} from '@/model/groups/communitiesSelectors'
import type {
  CommunityAlumniRecord,
  CommunityMemberRecord,
  CommunityProspectRecord,
  IcebreakerResponses,
  MemberMetrics,
} from '@/model/groups/communityRecords'
import {
  ClearIcebreakerDrafts,
  CommunityAlumniLoaded,
  CommunityMembersLoaded,
  CommunityMembersRemoved,
  IcebreakerDraftChanged,
  MemberMetricsLoaded,
  OneCommunityMemberUpdated,
  OneMemberIcebreakerResponsesChanged,
  UserJoinedCommunity,
} from '@/model/groups/groupsActions'
import type {AppThunk} from '@/model/store/thunk'
import type {UiRootState} from '@/model/store/uiSelectors'
import {type IcebreakersRootState, selectAllIcebreakerResponseDrafts} from './icebreakerSelectors'
import {type MembersRootState, selectActiveUserIsAdminInCommunityId} from './memberSelectors'

type JoinRequest = {
  communityId: string
  logger: Pick<LoggingService, 'logError'>
  nav: {goToGroup_Members: (communityId: string) => void}
  userId: string
}
type IcebreakerDrafts = Record<string, Record<string, string>>

const database = FirebaseDatabase
const getMemberRef = (communityId: string, userId: string) =>
  database().ref(databasePath`/communityMembers/${communityId}/${userId}`)

/** Reads and changes members and join requests of groups. */
export const MembersFirebase = {
  AttachActiveCommunityMemberListener:
    (communityId: string, userId: string): AppThunk =>
    dispatch => {
      if (!userId) return
      // Attached first, so that the metrics are in the store when the member record arrives.
      attachListener(
        Listeners,
        'COMMUNITY_MEMBER_METRICS_FOR_USER',
        communityId,
        () => database().ref(databasePath`/communityMemberMetrics/${communityId}/${userId}`),
        {
          value: snapshot => {
            const metrics = snapshot.val<MemberMetrics>()
            if (metrics) dispatch(MemberMetricsLoaded({communityId, metrics: {[userId]: metrics}}))
          },
        },
      )
      attachListener(
        Listeners,
        'ACTIVE_COMMUNITY_MEMBER',
        communityId,
        () => getMemberRef(communityId, userId),
        {
          value: snapshot => {
            const member = snapshot.val<CommunityMemberRecord>()
            if (member) dispatch(OneCommunityMemberUpdated({communityId, member, userId}))
          },
        },
      )
    },

  /**
   * Members who are hidden from now on are removed from the store until the next start. Members who
   * were already hidden stay and are updated.
   */
  AttachCommunityHiddenMembersListener:
    (communityId: string): AppThunk<Promise<void>, MembersRootState> =>
    (dispatch, getState) => {
      const store = (members: Record<string, CommunityMemberRecord>) => {
        const isHiddenInStore = (userId: string) =>
          selectCommunityMember(getState(), communityId, userId)?.hidden === true
        // Never removes the user's own record, which contains their permissions.
        const {[selectActiveUserId(getState())]: _, ...others} = members
        const [alreadyHidden, newlyHidden] = partition(Object.keys(others), isHiddenInStore)
        for (const userId of alreadyHidden) {
          dispatch(OneCommunityMemberUpdated({communityId, member: others[userId] ?? {}, userId}))
        }
        if (newlyHidden.length > 0)
          dispatch(CommunityMembersRemoved({communityId, userIds: newlyHidden}))
      }
      return loadAndSubscribe<CommunityMemberRecord>('COMMUNITY_HIDDEN_MEMBERS', communityId, {
        list: () => database().ref(databasePath`/communityHiddenMembers/${communityId}`),
        onChanged: store,
        onLoaded: members => {
          // The member list would be sorted and rendered again.
          if (Object.keys(members).length === 0) return
          dispatch(CommunityMembersLoaded({communityId, fromHiddenMembers: true, members}))
        },
        orderedBy: 'updatedAt',
        start: () => selectCommunityHiddenMembersMaxUpdateTimestamp(getState())[communityId] ?? 0,
      })
    },

  /** Loads the hidden members again, including those whom the listener has removed from the store. */
  ReloadHiddenMembers:
    (communityId: string): AppThunk<Promise<void>, MembersRootState> =>
    dispatch => {
      Listeners.COMMUNITY_HIDDEN_MEMBERS[communityId]?.off?.()
      delete Listeners.COMMUNITY_HIDDEN_MEMBERS[communityId]
      return dispatch(MembersFirebase.AttachCommunityHiddenMembersListener(communityId))
    },

  /** Resolves when all members are loaded. */
  AttachCommunityMembersListeners:
    (communityId: string): AppThunk<Promise<void>, MembersRootState & UiRootState> =>
    (dispatch, getState) => {
      if (selectActiveUserIsAdminInCommunityId(getState(), communityId)) {
        void dispatch(MembersFirebase.AttachCommunityHiddenMembersListener(communityId))
      }
      const store = (members: Record<string, CommunityMemberRecord>) =>
        dispatch(CommunityMembersLoaded({communityId, members}))
      return loadAndSubscribe<CommunityMemberRecord>('COMMUNITY_MEMBERS', communityId, {
        list: () => database().ref(databasePath`/communityActiveMembers/${communityId}`),
        onChanged: store,
        onLoaded: store,
        orderedBy: 'updatedAt',
        start: () => selectCommunityMembersMaxUpdateTimestamp(getState())[communityId] ?? 0,
      })
    },

  /** Listens to attendance metrics of all members. Requires the permission to read them. */
  AttachMemberMetricsListener:
    (communityId: string): AppThunk =>
    dispatch =>
      subscribeToList<MemberMetrics>(
        'COMMUNITY_MEMBER_METRICS',
        communityId,
        () => database().ref(databasePath`/communityMemberMetrics/${communityId}`),
        {
          onChanged: batchChildren(metrics => {
            const isAttached = Listeners.COMMUNITY_MEMBER_METRICS[communityId]
            if (isAttached) dispatch(MemberMetricsLoaded({communityId, metrics}))
          }),
          onLoaded: metrics =>
            dispatch(MemberMetricsLoaded({communityId, isComplete: true, metrics})),
        },
      ),

  /**
   * Declines a join request. Does nothing if the request has changed since it was loaded, because
   * the user may have sent a new one.
   */
  IgnoreProspectiveMember: async (
    communityId: string,
    userId: string,
    request?: CommunityProspectRecord,
  ) => {
    const path = databasePath`/communityProspects/${communityId}/${userId}`
    await writeIfUnchanged('', {[path]: null}, request ? {[path]: request} : {})
  },

  /** Accepts a join request. */
  InviteProspectiveMember: async (request: {communityId: string; prospectUserId: string}) => {
    const approve = FirebaseFunctions().httpsCallable('members-approveCommunityProspect')
    const {communityId, prospectUserId} = request
    const prospect = databasePath`/communityProspects/${communityId}/${prospectUserId}`
    await callAndVerify(
      async () => void (await approve(request)),
      async () => (await readLatest(prospect)) === null,
    )
  },

  JoinCommunity:
    ({communityId, logger, nav, userId}: JoinRequest): AppThunk<Promise<void>> =>
    async dispatch => {
      try {
        const join = FirebaseFunctions().httpsCallable<{member?: CommunityMemberRecord} | null>(
          'members-joinCommunity',
        )
        const member = (await join({communityId})).data?.member
        if (!member) throw new Error('no member returned from cloud function')
        dispatch(UserJoinedCommunity({communityId, member, userId}))
      } catch (error) {
        logger.logError(error, 'error adding user to community', {communityId})
        throw error
      }
      setTimeout(() => nav.goToGroup_Members(communityId), 100)
    },

  LoadCommunityAlumni:
    (communityId: string): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!communityId) return
      const isSameSession = createSessionCheck()
      try {
        const snapshot = await database()
          .ref(databasePath`/communityAlumni/${communityId}`)
          .once('value')
        const alumni = snapshot.val<Record<string, CommunityAlumniRecord>>()
        if (alumni && isSameSession()) {
          dispatch(CommunityAlumniLoaded({alumni, communityId}))
        }
      } catch {
        // The list shows the alumni that were loaded before.
      }
    },

  /** Retries, because right after joining the database may still refuse access. */
  LoadMemberFieldResponsesForCommunity:
    (communityId: string, userId: string): AppThunk =>
    dispatch => {
      if (!communityId || !userId) return
      RetriableFirebaseListener(shouldRetry =>
        attachListener(
          Listeners,
          'COMMUNITY_MEMBER_FIELD_RESPONSES',
          communityId + userId,
          () => database().ref(databasePath`/memberFieldResponses/${communityId}/${userId}`),
          {
            value: snapshot => {
              const responses = snapshot.val<IcebreakerResponses>() ?? {}
              dispatch(OneMemberIcebreakerResponsesChanged({communityId, responses, userId}))
            },
          },
          shouldRetry,
        ),
      )
    },

  /**
   * Tries up to six times within half a minute, because the record of a new member may be created
   * late.
   */
  LoadOneCommunityMember:
    (communityId: string, userId: string, attempt = 0): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!communityId || !userId) return
      const isSameSession = createSessionCheck()
      try {
        const snapshot = await getMemberRef(communityId, userId).once('value')
        const member = snapshot.val<CommunityMemberRecord>()
        if (member && isSameSession()) {
          dispatch(OneCommunityMemberUpdated({communityId, member, userId}))
        }
      } catch {
        if (attempt > 4) return
        await new Promise(resolve => setTimeout(resolve, attempt ** 2 * 1000))
        if (!isSameSession()) return
        await dispatch(MembersFirebase.LoadOneCommunityMember(communityId, userId, attempt + 1))
      }
    },

  /**
   * Clears the drafts immediately. If the database refuses the answers, restores the drafts and
   * rejects.
   */
  SaveMemberFieldResponseDrafts:
    (userId: string, drafts: IcebreakerDrafts): AppThunk<Promise<void>, IcebreakersRootState> =>
    async (dispatch, getState) => {
      const answers = Object.entries(drafts).flatMap(([communityId, fields]) =>
        Object.entries(fields ?? {}).map(([fieldId, value]) => ({communityId, fieldId, value})),
      )
      dispatch(ClearIcebreakerDrafts())
      if (!answers.length) return
      const isSameSession = createSessionCheck()
      try {
        const writes = answers.map(({communityId, fieldId, value}) => [
          databasePath`/memberFieldResponses/${communityId}/${userId}/${fieldId}/valueString`,
          value,
        ])
        await database().ref().update(Object.fromEntries(writes))
      } catch (error) {
        if (isSameSession()) {
          for (const answer of answers) {
            const newerDrafts = selectAllIcebreakerResponseDrafts(getState())[answer.communityId]
            if (newerDrafts?.[answer.fieldId] === undefined) {
              dispatch(IcebreakerDraftChanged(answer))
            }
          }
        }
        throw error
      }
    },
}
