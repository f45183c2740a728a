import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '../auth/userSettingsSelectors'
import type {EventRecord} from '../events/eventRecords'
import {CommunityIds} from '../events/rules/eventRights'
import {selectCommunityMember} from '../groups/communitiesSelectors'
import {GroupMembership} from '../groups/join/GroupMembership'
import {useGroupMembership} from '../groups/join/useGroupMembership'
import {useCommunityProfile} from '../groups/useCommunityProfile'
import type {PersonalInvite} from '../invites/personalInvite'
import {CommunityProfileUtils} from '../payments/CommunityProfileUtils'
import {selectStripeUser} from '../payments/stripeSelectors'
import type {RootState} from '../store/RootState'
import {selectIsZorviAdmin} from '../store/uiSelectors'
import {useEventViewer} from './useEventViewer'

type WayInputs = {
  context?: 'memberEvent' | 'publicEvent'
  event: EventRecord
  invite?: PersonalInvite | null
}

/** What the event's group asks of those who are not in it yet. */
export const useWayIntoGroup = ({context, event, invite}: WayInputs) => {
  const communityId = event.communityId ?? ''
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const isStaff = useSelector(selectIsZorviAdmin)
  const membership = useGroupMembership(communityId)
  const profile = useCommunityProfile(communityId)
  const {communityState, userId} = useEventViewer()
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const stripeUser = useSelector(selectStripeUser)
  const role = communityState?.communityRoles?.find(({id}) => id === invite?.roleId)
  return {
    communityId,
    isAdmin: !!profile?.leadUserIds?.[userId],
    isInGroup: membership === GroupMembership.MEMBER,
    isMemberOrCollabMember:
      CommunityIds(event).some(id => communityIds.includes(id)) ||
      (isStaff && context !== 'publicEvent'),
    membership,
    profile,
    requiresManualApprovalToJoin: profile?.newMemberApprovalPolicy === 'manual',
    requiresPaidMembership: CommunityProfileUtils.RequiresMembershipToJoin({
      communityProfile: profile,
      invite,
      member,
      role,
      stripeUser,
    }),
  }
}
