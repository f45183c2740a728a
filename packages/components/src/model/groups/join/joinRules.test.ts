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
const resting = {isResting: true, showPaywall: true}
const paywall = {showPaywall: true}
const pending = {hasPendingRequest: true, membership: INTERESTED}

const cases: [string, Partial<JoinSituation>, keyof typeof JoinAction][] = [
  ['a visitor', {}, 'JOIN_NOW'],
  ['a member', {membership: MEMBER}, 'GO_TO_GROUP'],
  ['whoever asked already', pending, 'REQUEST_TO_JOIN'],
  ['an account that may only ask', {mustRequestToJoin: true}, 'REQUEST_TO_JOIN'],
  ['the same, once a member', {mustRequestToJoin: true, membership: MEMBER}, 'GO_TO_GROUP'],
  ['the same, invited', {mustRequestToJoin: true, ...inviteOf('personal')}, 'REQUEST_TO_JOIN'],

  [
    'a visitor of a group that everybody has left',
    {...resting, ...inviteOf('share')},
    'GROUP_INACTIVE',
  ],
  ['who led it last', {...full, ...manual, ...resting, mayLeadAgain: true}, 'JOIN_NOW'],

  ['an invited person', inviteOf('personal'), 'ACCEPT_INVITE'],
  ['an invited member', {membership: MEMBER, ...inviteOf('personal')}, 'ACCEPT_INVITE'],
  [
    'the invited, though full, closed and paid',
    {...full, ...manual, ...paywall, ...inviteOf('role')},
    'ACCEPT_INVITE',
  ],
  ['somebody with a shared link', inviteOf('share'), 'ACCEPT_INVITE'],
  ['the same, when full', {...full, ...inviteOf('share')}, 'GROUP_IS_FULL'],
  ['the same, when admins decide', {...manual, ...inviteOf('share')}, 'REQUEST_TO_JOIN'],
  ['the same, behind a paywall', {...paywall, ...inviteOf('share')}, 'START_MEMBERSHIP'],
  ['the invited of another full group', {...full, ...inviteOf('role', 'x')}, 'GROUP_IS_FULL'],

  ['a visitor of a full group', {...full, ...manual}, 'GROUP_IS_FULL'],
  ['a member of a full group', {...full, membership: MEMBER}, 'GO_TO_GROUP'],
  ['a visitor where admins decide', {...manual, ...paywall}, 'REQUEST_TO_JOIN'],
  ['a member where admins decide', {...manual, membership: MEMBER}, 'GO_TO_GROUP'],

  ['a visitor who must pay', paywall, 'START_MEMBERSHIP'],
  ['a member who must pay', {...manual, ...paywall, membership: MEMBER}, 'START_MEMBERSHIP'],
  ['a visitor with free days', {...paywall, hasFreeTrial: true}, 'JOIN_NOW'],
  ['whoever asked where one pays', {...paywall, ...pending}, 'REQUEST_TO_JOIN'],
  [
    'the same, once given a plan',
    {...paywall, hasPendingRequest: false, membership: INTERESTED},
    'START_MEMBERSHIP',
  ],
]

it.each(cases)('%s is offered the right thing', (_, differences, expected) => {
  expect(chooseJoinAction({...visitor, ...differences})).toBe(JoinAction[expected])
})

it('leaves the decision to admins only where the group says exactly so', () => {
  const answers = ['manual', 'Manual', '', undefined].map(ResolveNewMemberApprovalPolicy)
  expect(answers).toEqual(['manual', 'automatic', 'automatic', 'automatic'])
})
