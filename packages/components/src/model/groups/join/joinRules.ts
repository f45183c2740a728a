import type {PersonalInvite} from '@/model/invites/personalInvite'
import {GroupMembership} from './GroupMembership'

type ApprovalPolicy = 'automatic' | 'manual'

export const ResolveNewMemberApprovalPolicy = (value: unknown): ApprovalPolicy =>
  value === 'manual' ? 'manual' : 'automatic'

export const JoinAction = {
  ACCEPT_INVITE: 0,
  GO_TO_GROUP: 1,
  GROUP_IS_FULL: 2,
  GROUP_INACTIVE: 6,
  JOIN_NOW: 3,
  REQUEST_TO_JOIN: 4,
  START_MEMBERSHIP: 5,
} as const
export type JoinAction = (typeof JoinAction)[keyof typeof JoinAction]

export type JoinSituation = {
  approvalPolicy: ApprovalPolicy
  communityId: string
  hasFreeTrial: boolean
  hasPendingRequest: boolean
  invite?: Pick<PersonalInvite, 'communityId' | 'type'>
  isGroupFull: boolean
  /** The account can only request to join groups. */
  mustRequestToJoin: boolean
  isGroupInactive: boolean
  mayLeadAgain: boolean
  membership: GroupMembership
  showPaywall: boolean
}

const isPersonalInvite = (invite: JoinSituation['invite'], communityId: string) =>
  invite?.communityId === communityId && (invite.type === 'personal' || invite.type === 'role')

/** Chooses the main action on a group's page. Earlier rules take precedence. */
export const chooseJoinAction = (situation: JoinSituation): JoinAction => {
  const {approvalPolicy, communityId, invite, membership} = situation
  const isMember = membership === GroupMembership.MEMBER
  const needsPlan = situation.showPaywall && !situation.hasFreeTrial

  if (situation.isGroupInactive && !isMember) {
    return situation.mayLeadAgain ? JoinAction.JOIN_NOW : JoinAction.GROUP_INACTIVE
  }
  if (situation.mustRequestToJoin && !isMember) return JoinAction.REQUEST_TO_JOIN
  if (isPersonalInvite(invite, communityId)) return JoinAction.ACCEPT_INVITE
  if (situation.isGroupFull && !isMember) return JoinAction.GROUP_IS_FULL
  if (approvalPolicy === 'manual' && !isMember) return JoinAction.REQUEST_TO_JOIN
  if (needsPlan && !situation.hasPendingRequest) return JoinAction.START_MEMBERSHIP
  // A link for sharing doesn't let users in while the plan that they have requested awaits approval.
  if (invite && !needsPlan) return JoinAction.ACCEPT_INVITE
  if (isMember) return JoinAction.GO_TO_GROUP
  return membership === GroupMembership.NONE ? JoinAction.JOIN_NOW : JoinAction.REQUEST_TO_JOIN
}
