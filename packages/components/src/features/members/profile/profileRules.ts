import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {sortByName} from '@/translations/nameOrder'

/** What the person shown is to the one who looks. */
export const Relation = {MEMBER: 2, PROSPECT: 1, SELF: 0} as const
export type Relation = (typeof Relation)[keyof typeof Relation]

export const findInstagramHandle = (profileLink = '') =>
  /instagram\.com\/([\w.]+)/i.exec(profileLink)?.[1] ?? ''

/** People write their address without its beginning, which reads like a screen of the app. */
export const withProtocol = (link: string) =>
  /^[a-z][a-z\d+.-]*:(?!\d)/i.test(link) ? link : `https://${link}`

/** The groups that a person shows, by name, as far as they are known. */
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
  /** One's own record in the group; null for somebody from outside. */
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

/** What a profile offers to whom. */
export const findProfileOffers = (view: ProfileView) => {
  const {activeCommunityMember, interactive, isLeader, member, readOnly, relation} = view
  const mayAct = interactive && !readOnly
  const hasPlanRequest = mayAct && isLeader && view.requestedPlanId !== ''
  const mayDecide = isLeader || activeCommunityMember?.ambassadorStatus === 'active'
  return {
    showAdminActions:
      !readOnly && isLeader && view.isContextActive && member !== null && !hasPlanRequest,
    showChat:
      interactive && view.canNavigateToChat && relation !== Relation.SELF && !view.disableChat,
    showEdit: mayAct && relation === Relation.SELF,
    showJoinRequest: mayAct && relation === Relation.PROSPECT && mayDecide && !hasPlanRequest,
    showMemberSince:
      activeCommunityMember !== null && !!member?.memberSinceMonth && !!member.memberSinceYear,
    showPlanRequest: hasPlanRequest,
  }
}
