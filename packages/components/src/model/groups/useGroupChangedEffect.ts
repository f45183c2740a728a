import {xor} from 'es-toolkit/array/xor'
import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useRef} from 'react'
import {useSelector} from 'react-redux'
import {
  AttachCommunityImpressionsListener,
  AttachCommunityInteractionsListener,
  DetachCommunityImpressionsListener,
  DetachCommunityInteractionsListener,
  IncrementCommunityImpression,
} from '@/model/analytics/counters'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {
  selectActiveUserCommunityIds,
  selectNewGroupIds,
  selectUserSettings,
  selectUserSettingsFetched,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  selectESignatureSummaryForActiveUser,
  type WaiversRootState,
} from '@/model/content/waivers/waiverSelectors'
import {WaiversFirebase} from '@/model/content/waivers/WaiversFirebase'
import {MyContactsByGroupQueryKey} from '@/model/invites/contacts/useMyContactsByGroupQuery'
import {PhotosFirebase} from '@/model/media/PhotosFirebase'
import {selectActiveCommunityMember} from '@/model/members/memberSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {IsActiveMembershipStatus} from '@/model/payments/membershipRules'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {selectUserMembershipStatus, type StripeRootState} from '@/model/payments/stripeSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {AttachCommunityScopedDeletionsListener} from './AttachCommunityScopedDeletionsListener'
import {CommunitiesFirebase} from './CommunitiesFirebase'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMetadata,
} from './communitiesSelectors'
import {CommunityProfilesFirebase} from './profile/CommunityProfilesFirebase'
import {
  communityStateQueriesKey,
  CommunityStateQueryKey,
  useCommunityStateQuery,
} from './useCommunityStateQuery'

/**
 * Refetches the state of groups that the user has joined or left, including groups that aren't open, because
 * their pages then offer other actions, and list other contacts.
 */
const useRefetchChangedGroups = () => {
  const queryClient = useQueryClient()
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const previousIds = useRef<readonly string[]>(undefined)
  useEffect(() => {
    const changed = hasSettings && previousIds.current ? xor(previousIds.current, communityIds) : []
    previousIds.current = hasSettings ? communityIds : undefined
    for (const communityId of changed) {
      void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
      void queryClient.invalidateQueries({queryKey: MyContactsByGroupQueryKey(communityId)})
    }
  }, [communityIds, hasSettings, queryClient])
}

/** Refetches the user's permissions and benefits when their roles, or those of the open group, change. */
const useRefetchChangedRoles = (communityId: string) => {
  const queryClient = useQueryClient()
  const {rolesChangedAt: ownRolesChangedAt} = useSelector(selectUserSettings)
  const rolesChangedAt = useSelector(
    (state: CommunitiesRootState) => selectCommunityMetadata(state)[communityId]?.rolesChangedAt,
  )
  const previousId = useRef<string>(undefined)
  useEffect(() => {
    const isSameGroup = previousId.current === communityId
    previousId.current = communityId
    // Includes groups that aren't open, because their events can be.
    if (isSameGroup) void queryClient.invalidateQueries({queryKey: communityStateQueriesKey})
  }, [communityId, ownRolesChangedAt, queryClient, rolesChangedAt])
}

/** Attaches the listeners for the active group's data. The app shell calls it once. */
export const useGroupChangedEffect = () => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const communityId = useSelector(selectActiveCommunityId)
  const userId = useSelector(selectActiveUserId)
  const member = useSelector(selectActiveCommunityMember)
  const isMember = useSelector((state: UserSettingsRootState) =>
    selectActiveUserCommunityIds(state).includes(communityId),
  )
  const isNew = useSelector((state: UserSettingsRootState) =>
    selectNewGroupIds(state).includes(communityId),
  )
  const isLead = member?.isLead === true
  const isPaying = useSelector((state: AuthRootState & StripeRootState) =>
    IsActiveMembershipStatus(selectUserMembershipStatus(state, communityId)?.status ?? ''),
  )
  const signedWaiverCount = useSelector(
    (state: WaiversRootState) => Object.keys(selectESignatureSummaryForActiveUser(state)).length,
  )
  const {refetch} = useCommunityStateQuery({communityId})
  useRefetchChangedGroups()
  useRefetchChangedRoles(communityId)

  useEffect(() => {
    // The user's permissions may have changed since the last visit, and do change when they join, pay, or
    // become or stop being an admin.
    if (communityId) void refetch({cancelRefetch: false})
  }, [communityId, isLead, isMember, isPaying, refetch])

  useEffect(() => {
    if (!communityId || !isNew) return
    // If removing the "new" badge fails, it stays until the next visit.
    dispatch(UserSettingsFirebase.RemoveNewGroupId(communityId)).catch(() => undefined)
  }, [communityId, dispatch, isNew])

  useEffect(() => {
    if (!communityId || !userId) return undefined
    void dispatch(IncrementCommunityImpression(communityId, 'Community'))
    return () => {
      DetachCommunityImpressionsListener(communityId)
      DetachCommunityInteractionsListener(communityId)
      void dispatch(IncrementCommunityImpression(communityId, 'Community'))
    }
  }, [communityId, dispatch, userId])

  useEffect(() => {
    if (!communityId || !userId) return
    dispatch(MembersFirebase.AttachActiveCommunityMemberListener(communityId, userId))
    dispatch(CommunitiesFirebase.AttachListener(communityId))
    dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(communityId, queryClient))
    dispatch(WaiversFirebase.GroupESignDocumentListener(communityId))
    dispatch(
      PaymentsFirebase.StripeSubscriptionsMembershipPlanAssignmentsListener_ForActiveUser(
        communityId,
      ),
    )
    dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForActiveUser(communityId, userId))
    void dispatch(PhotosFirebase.attachCommunityPhotosListener(communityId))
    dispatch(PhotosFirebase.attachCommunityAlbumsListener(communityId))
    dispatch(AttachCommunityImpressionsListener(userId, communityId))
    dispatch(AttachCommunityInteractionsListener(userId, communityId))
    // Runs again when the user joins, pays or signs the group's waivers: before that, the database denies
    // most of these listeners.
  }, [communityId, dispatch, isMember, isPaying, queryClient, userId, signedWaiverCount])

  useEffect(() => {
    if (!communityId || !member) return
    void dispatch(AttachCommunityScopedDeletionsListener(communityId, queryClient))
  }, [communityId, dispatch, isPaying, member, queryClient, signedWaiverCount])
}
