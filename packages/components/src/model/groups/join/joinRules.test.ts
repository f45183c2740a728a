import {GroupMembership} from './GroupMembership'
import {
  chooseJoinAction,
  JoinAction,
  type JoinSituation,
  ResolveNewMemberApprovalPolicy,
} from './joinRules'

const {INTERESTED, MEMBER} = GroupMembership

const visitor: JoinSituation = {
  approvalPolicy: 'automatic',
  communityId: 'runners',
  hasFreeTrial: false,
  hasPendingRequest: false,
  isGroupFull: false,
  mustRequestToJoin: false,
  isGroupInactive: false,
  mayLeadAgain: false,
  membership: GroupMembership.NONE,
  showPaywall: false,
}
const inviteOf = (type: string, communityId = 'runners') => ({invite: {communityId, type}})
const full = {isGroupFull: true}
const manual = {approvalPolicy: 'manual'} as const
const inactive = {isGroupInactive: true, showPaywall: true}
const paywall = {showPaywall: true}
const pending = {hasPendingRequest: true, membership: INTERESTED}

const cases: [string, Partial<JoinSituation>, keyof typeof JoinAction][] = [
  ['a visitor', {}, 'JOIN_NOW'],
  ['a member', {membership: MEMBER}, 'GO_TO_GROUP'],
  ['a visitor with a pending request', pending, 'REQUEST_TO_JOIN'],
  ['an account that must request to join', {mustRequestToJoin: true}, 'REQUEST_TO_JOIN'],
  ['the same, once a member', {mustRequestToJoin: true, membership: MEMBER}, 'GO_TO_GROUP'],
  ['the same, invited', {mustRequestToJoin: true, ...inviteOf('personal')}, 'REQUEST_TO_JOIN'],

  [
    'a visitor of a group that everybody has left',
    {...inactive, ...inviteOf('share')},
    'GROUP_INACTIVE',
  ],
  [
    'the last leader of such a group',
    {...full, ...manual, ...inactive, mayLeadAgain: true},
    'JOIN_NOW',
  ],

  ['an invited person', inviteOf('personal'), 'ACCEPT_INVITE'],
  ['an invited member', {membership: MEMBER, ...inviteOf('personal')}, 'ACCEPT_INVITE'],
  [
    'an invited person, even if the group is full, paid and needs approval',
    {...full, ...manual, ...paywall, ...inviteOf('role')},
    'ACCEPT_INVITE',
  ],
  ['a visitor with a shared link', inviteOf('share'), 'ACCEPT_INVITE'],
  ['the same, in a full group', {...full, ...inviteOf('share')}, 'GROUP_IS_FULL'],
  ['the same, if admins approve members', {...manual, ...inviteOf('share')}, 'REQUEST_TO_JOIN'],
  ['the same, behind a paywall', {...paywall, ...inviteOf('share')}, 'START_MEMBERSHIP'],
  [
    'a visitor with an invitation to another group',
    {...full, ...inviteOf('role', 'x')},
    'GROUP_IS_FULL',
  ],

  ['a visitor of a full group', {...full, ...manual}, 'GROUP_IS_FULL'],
  ['a member of a full group', {...full, membership: MEMBER}, 'GO_TO_GROUP'],
  ['a visitor if admins approve members', {...manual, ...paywall}, 'REQUEST_TO_JOIN'],
  ['a member if admins approve members', {...manual, membership: MEMBER}, 'GO_TO_GROUP'],

  ['a visitor who must pay', paywall, 'START_MEMBERSHIP'],
  ['a member who must pay', {...manual, ...paywall, membership: MEMBER}, 'START_MEMBERSHIP'],
  ['a visitor with a free trial', {...paywall, hasFreeTrial: true}, 'JOIN_NOW'],
  ['a visitor with a pending request to a paid group', {...paywall, ...pending}, 'REQUEST_TO_JOIN'],
  [
    'the same, with a shared link',
    {...paywall, ...pending, ...inviteOf('share')},
    'REQUEST_TO_JOIN',
  ],
  [
    'the same, after an admin has assigned a plan',
    {...paywall, hasPendingRequest: false, membership: INTERESTED},
    'START_MEMBERSHIP',
  ],
]

it.each(cases)('chooses the action for %s', (_, differences, expected) => {
  expect(chooseJoinAction({...visitor, ...differences})).toBe(JoinAction[expected])
})

it('requires approval only if the policy is exactly "manual"', () => {
  const answers = ['manual', 'Manual', '', undefined].map(ResolveNewMemberApprovalPolicy)
  expect(answers).toEqual(['manual', 'automatic', 'automatic', 'automatic'])
})
