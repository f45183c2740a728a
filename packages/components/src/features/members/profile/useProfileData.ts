import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useMemo} from 'react'
import {useSelector} from 'react-redux'
import {useVisibleRoles} from '@/features/roles/useVisibleRoles'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {isLoadingOrPaused, isSettled} from '@/model/data/calls/queryStatus'
import {
  selectActiveCommunityId,
  selectAllCommunityProfiles,
  selectCommunityMembersForCommunityId,
  selectCommunityProspects,
} from '@/model/groups/communitiesSelectors'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useUserProfileDetailsQuery} from '@/model/members/profile/userProfileDetails'
import {selectStripeMembershipPlanRequests} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {useRequestListeners} from '../directory/useRequestListeners'
import {useRefreshPrivateAnswers} from './answers/useRefreshPrivateAnswers'
import {listShownGroups, Relation} from './profileRules'

const noGroups = {}

/** Starts loading a profile's data and returns what has loaded so far. */
export const useProfileData = (communityId: string, memberId: string) => {
  const userProfile = useUserProfile(memberId) ?? null
  const isContextActive = useSelector(selectActiveCommunityId) === communityId && communityId !== ''
  useLoadProfileData({communityId, groups: userProfile?.groups, isContextActive, memberId})

  const activeUserId = useSelector(selectActiveUserId)
  const members = useSelector((state: RootState) =>
    selectCommunityMembersForCommunityId(state, communityId),
  )
  const isProspect = useSelector(selectCommunityProspects)[communityId]?.[memberId] !== undefined
  const member = members[memberId] ?? null
  useRefreshPrivateAnswers(communityId, memberId, isProspect || member !== null)
  const requestedPlanId = useSelector(selectStripeMembershipPlanRequests)[communityId]?.[memberId]
  const allCommunityProfiles = useSelector(selectAllCommunityProfiles)
  const query = useUserProfileDetailsQuery(communityId, memberId)
  const details = query.data
  const roles = useVisibleRoles(communityId)
  return {
    activeCommunityMember: members[activeUserId] ?? null,
    blocked: details?.blocked ?? false,
    isChatRefused: !isLoadingOrPaused(query) && !details?.canSendMessage,
    isContextActive,
    /** Whether the data for the upper sections has loaded: rendered late, they would push the others down. */
    isLoaded: userProfile !== null && isSettled(query),
    isLeader: useSelector((state: RootState) =>
      selectActiveUserIsAdminInCommunityId(state, communityId),
    ),
    member,
    relation:
      memberId === activeUserId ? Relation.SELF : isProspect ? Relation.PROSPECT : Relation.MEMBER,
    requestedPlanId: (isContextActive && requestedPlanId) || '',
    roles: useMemo(
      () => roles.filter(({id}) => details?.roleIds?.includes(id)),
      [details?.roleIds, roles],
    ),
    shownGroups: useMemo(
      () => listShownGroups(userProfile ?? noGroups, allCommunityProfiles),
      [allCommunityProfiles, userProfile],
    ),
    userProfile,
  }
}

type LoadProfileDataParams = {
  communityId: string
  groups: Record<string, boolean> | undefined
  isContextActive: boolean
  memberId: string
}

const useLoadProfileData = ({
  communityId,
  groups,
  isContextActive,
  memberId,
}: LoadProfileDataParams) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const isMemberOfGroup = useSelector(selectActiveUserCommunityIds).includes(communityId)

  // An inbox notification about a join request opens the profile without the directory's listeners.
  useRequestListeners(isContextActive ? communityId : '')
  useEffect(() => {
    if (!isContextActive) return
    dispatch(UserSettingsFirebase.AttachListenerForMemberFieldSpecs(communityId))
    dispatch(MembersFirebase.LoadMemberFieldResponsesForCommunity(communityId, memberId))
  }, [communityId, dispatch, isContextActive, memberId])

  useEffect(() => {
    // The database rules refuse to read members of other groups.
    if (isMemberOfGroup)
      void dispatch(MembersFirebase.LoadOneCommunityMember(communityId, memberId))
  }, [communityId, dispatch, isMemberOfGroup, memberId])

  useEffect(() => {
    for (const groupId of Object.keys(groups ?? noGroups)) {
      dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(groupId, queryClient))
    }
  }, [dispatch, groups, queryClient])
}

export type ProfileData = ReturnType<typeof useProfileData>
