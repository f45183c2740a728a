import {PrimarySupportGroupId} from '@/config/settings'
import {ChatFirebase} from '@/model/chat/ChatFirebase'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import {RetriableFirebaseListener} from '@/model/data/database/RetriableFirebaseListener'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {signOut} from '@/model/data/firebaseClients'
import type {IcebreakerSpec} from '@/model/groups/communityRecords'
import {IcebreakerSpecsChanged, ProspectiveGroupRemoved} from '@/model/groups/groupsActions'
import {removeLeftGroups} from '@/model/groups/leaving/removeLeftGroups'
import {ResolveFirstAndLastName} from '@/model/members/nameHelpers'
import {toPersonName} from '@/model/members/personName'
import type {AppThunk} from '@/model/store/thunk'
import {type AuthRootState, selectActiveUserId} from '../authSelectors'
import {isAccountDeleted} from '../isAccountDeleted'
import {UserProfileCreated} from '../profiles/userProfilesActions'
import type {FieldWith} from './userFields'
import {NetworkChanged, UserSettingsChanged} from './userSettingsActions'
import type {NetworkRecord, ProfilePhotoRecord, UserSettingsRecord} from './userSettingsRecord'
import {
  selectActiveUserCommunityIds,
  selectUserSettingsFetched,
  type UserSettingsRootState,
} from './userSettingsSelectors'

type NewUser = {email?: string; firstName?: string; fullName?: string; lastName?: string}

type EditableSettings = Partial<
  Record<FieldWith<{writer: 'user'}>, string | null> &
    Record<FieldWith<{writer: 'userClears'}>, null>
>

type Photos = Record<string, ProfilePhotoRecord>
export type ProfilePhotoCommands = {add?: Photos; delete?: Photos; move?: Photos}

const database = FirebaseDatabase

/** Signs out if the user has deleted their account on another device. */
const signOutIfAccountDeleted = async () => {
  if (await isAccountDeleted()) await signOut(FirebaseAuth())
}

/** Reads and writes the signed-in user's settings record. */
export const UserSettingsFirebase = {
  /**
   * Retries if the database refuses the listener, because without this record the user has no
   * groups.
   */
  ListenForUserSettings:
    (userId: string): AppThunk<void, UserSettingsRootState> =>
    (dispatch, getState) => {
      /** A record that existed disappears only if the account was deleted or access was revoked. */
      const handleMissingRecord = () => {
        if (selectUserSettingsFetched(getState())) void signOutIfAccountDeleted()
      }
      RetriableFirebaseListener(shouldRetry =>
        attachListener(
          Listeners,
          'USER_SETTINGS',
          userId,
          () => database().ref(databasePath`/userSettings/${userId}`),
          {
            value: snapshot => {
              const settings = snapshot.val<UserSettingsRecord>()
              if (!settings) {
                handleMissingRecord()
                return
              }
              const formerIds = selectActiveUserCommunityIds(getState())
              dispatch(UserSettingsChanged(settings))
              dispatch(removeLeftGroups(settings, formerIds))
              const isSupportTeam = Boolean(settings.communities?.[PrimarySupportGroupId])
              dispatch(ChatFirebase.AttachUnreadChatListeners(!isSupportTeam))
            },
          },
          error => {
            if (shouldRetry(error)) handleMissingRecord()
          },
        ),
      )
    },

  /** Adds names, address and creation time to the record, and keeps its other fields. */
  CreateUserSettings:
    (userId: string, {email, firstName, fullName, lastName}: NewUser): AppThunk<Promise<void>> =>
    async dispatch => {
      const [first, last] =
        firstName && lastName ? [firstName, lastName] : ResolveFirstAndLastName(fullName)
      // Names from Google or Apple may contain any characters.
      const names = {
        firstName: toPersonName(first),
        fullName: fullName && toPersonName(fullName),
        lastName: toPersonName(last),
      }
      dispatch(UserProfileCreated({profile: names, userId}))
      await database()
        .ref(databasePath`/userSettings/${userId}`)
        .update({creationTimestamp: FirebaseServerTimestamp(), email, ...names})
    },

  UpdateUserSettings: async (
    userId: string,
    settings: EditableSettings = {},
    profilePhotoCommands: ProfilePhotoCommands = {},
  ) => {
    const changes = Object.fromEntries(
      Object.entries(settings).filter(([, value]) => value !== undefined),
    )
    if (!Object.keys({...changes, ...profilePhotoCommands}).length) return
    await FirebaseFunctionsCallable({
      name: 'user-updateUserSettings',
      payload: {profilePhotoCommands, settings: changes, userId},
    })
  },

  /** Stores that the user asks to join a group, and with which membership plan. */
  AddProspectiveCommunity: async (request: {
    communityId: string
    planId?: string
    userId: string
  }) => {
    const {communityId, planId, userId} = request
    if (!userId || !communityId) return
    const planRequest = databasePath`/stripe/subscriptions/membershipPlanRequests/${communityId}/${userId}`
    await database()
      .ref()
      .update({
        [databasePath`/userSettings/${userId}/prospectiveCommunities/${communityId}`]: true,
        ...(planId && {[planRequest]: planId}),
      })
  },

  RemoveProspectiveCommunity:
    (communityId: string): AppThunk<Promise<void>, AuthRootState> =>
    async (dispatch, getState) => {
      const userId = selectActiveUserId(getState())
      if (!userId || !communityId) return
      dispatch(ProspectiveGroupRemoved(communityId))
      await database()
        .ref()
        .update({
          [databasePath`/stripe/subscriptions/membershipPlanRequests/${communityId}/${userId}`]:
            null,
          [databasePath`/userSettings/${userId}/newGroupIds/${communityId}`]: null,
          [databasePath`/userSettings/${userId}/prospectiveCommunities/${communityId}`]: null,
        })
    },

  /** Marks a new group as shown to the user. */
  RemoveNewGroupId:
    (communityId: string): AppThunk<Promise<void>, AuthRootState> =>
    async (_, getState) => {
      const userId = selectActiveUserId(getState())
      if (!userId || !communityId) return
      await database()
        .ref(databasePath`/userSettings/${userId}/newGroupIds/${communityId}`)
        .set(null)
    },

  AttachListenerForNetwork:
    (networkId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'NETWORK',
        networkId,
        () => database().ref(databasePath`/networks/${networkId}`),
        {
          value: snapshot =>
            dispatch(NetworkChanged({network: snapshot.val<NetworkRecord>(), networkId})),
        },
      ),

  /** Retries, because right after joining the database may still refuse access. */
  AttachListenerForMemberFieldSpecs:
    (communityId: string): AppThunk =>
    dispatch =>
      RetriableFirebaseListener(shouldRetry =>
        attachListener(
          Listeners,
          'COMMUNITY_MEMBER_FIELD_SPEC',
          communityId,
          () => database().ref(databasePath`/memberFieldSpecs/${communityId}`),
          {
            value: snapshot => {
              const spec = snapshot.val<Record<string, IcebreakerSpec>>() ?? {}
              dispatch(IcebreakerSpecsChanged({communityId, spec}))
            },
          },
          shouldRetry,
        ),
      ),
}
