import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {sortByName} from '@/translations/nameOrder'

/** Whether the shown user is the viewer, asks to join the group, or is anybody else. */
export const Relation = {MEMBER: 2, PROSPECT: 1, SELF: 0} as const
export type Relation = (typeof Relation)[keyof typeof Relation]

export const findInstagramHandle = (profileLink = '') =>
  /instagram\.com\/([\w.]+)/i.exec(profileLink)?.[1] ?? ''

/** Adds the missing protocol: without one, the link would be treated as an app route. */
export const withProtocol = (link: string) =>
  /^[a-z][a-z\d+.-]*:(?!\d)/i.test(link) ? link : `https://${link}`

/** The user's public groups whose profiles have loaded, sorted by name. */
export const listShownGroups = (
  {groups = {}}: UserProfileRecord,
  profiles: Record<string, CommunityProfileRecord>,
) =>
  sortByName(
    Object.keys(groups).flatMap(communityId => {
      const profile = groups[communityId] && profiles[communityId]
      return profile ? {...profile, communityId} : []
    }),
    ({communityName}) => communityName,
  )

type ProfileView = {
  /** The viewer's own record in the group; null for non-members. */
  activeCommunityMember: CommunityMemberRecord | null
  canNavigateToChat: boolean
  disableChat: boolean
  interactive: boolean
  isContextActive: boolean
  isLeader: boolean
  member: CommunityMemberRecord | null
  readOnly: boolean
  relation: Relation
  requestedPlanId: string
}

/** Which sections and actions of a profile the viewer sees. */
export const getProfileVisibility = (view: ProfileView) => {
  const {activeCommunityMember, interactive, isLeader, member, readOnly, relation} = view
  const canAct = interactive && !readOnly
  const hasPlanRequest = canAct && isLeader && view.requestedPlanId !== ''
  const canDecide = isLeader || activeCommunityMember?.ambassadorStatus === 'active'
  const canEdit = canAct && relation === Relation.SELF
  return {
    showAdminActions:
      !readOnly && isLeader && view.isContextActive && member !== null && !hasPlanRequest,
    showChat:
      interactive && view.canNavigateToChat && relation !== Relation.SELF && !view.disableChat,
    /** The link to the active group's questions. The questions of other groups aren't loaded. */
    showCreateQuestions: canEdit && isLeader && view.isContextActive,
    showEdit: canEdit,
    showJoinRequest: canAct && relation === Relation.PROSPECT && canDecide && !hasPlanRequest,
    showMemberSince:
      activeCommunityMember !== null && !!member?.memberSinceMonth && !!member.memberSinceYear,
    showPlanRequest: hasPlanRequest,
  }
}
