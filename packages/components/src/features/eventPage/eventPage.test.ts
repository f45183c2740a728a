import {type EventCollaboratorStatus, RsvpStatus} from '@/model/events/eventRecords'
import {
  chooseEventAction,
  type EventActionFacts,
  EventActionState,
} from '@/model/events/openEvent/eventActionState'
import {HOUR, MINUTE} from '@/model/time/durations'
import {buildAttendanceRows, updateSnapshot} from './attendance/attendanceRows'
import {buildRsvpSections} from './rsvps/rsvpRows'

const {GOING, INTERESTED, NONE} = RsvpStatus
const start = Date.parse('2027-05-01T09:00:00Z')
const shared = (status: EventCollaboratorStatus) => ({
  collaborators: {other: {status}},
  communityId: 'g',
  timestamp: start,
  timestampEnd: start + HOUR,
})

const facts = (fields: Partial<EventActionFacts>): EventActionFacts => ({
  canRsvpNow: true,
  checkedIn: false,
  event: {communityId: 'g', timestamp: start, timestampEnd: start + HOUR},
  going: NONE,
  hasWaitlist: false,
  isAdmin: false,
  isBilledLater: false,
  isHost: false,
  isInGroup: true,
  isMemberOrCollabMember: true,
  isWaitlisted: false,
  now: start - 2 * HOUR,
  requiresManualApprovalToJoin: false,
  requiresPaidMembership: false,
  ...fields,
})
const outside = {isInGroup: false, isMemberOrCollabMember: false}
const duringCheckIn = {now: start - 30 * MINUTE}

it.each<[string, Partial<EventActionFacts>, string]>([
  ['can register', {}, 'IDLE'],
  [
    'must request to join a group that approves its members',
    {...outside, requiresManualApprovalToJoin: true},
    'REQUIRES_APPROVAL_TO_JOIN',
  ],
  [
    'must buy a membership first',
    {...outside, requiresPaidMembership: true},
    'REQUIRES_PAID_MEMBERSHIP',
  ],
  [
    'stays registered when their group no longer co-hosts it',
    {...outside, going: GOING, requiresManualApprovalToJoin: true, requiresPaidMembership: true},
    'IDLE',
  ],
  [
    'keeps their place when their membership has ended',
    {going: GOING, isMemberOrCollabMember: false, requiresPaidMembership: true},
    'IDLE',
  ],
  [
    'doesn’t have to join as a member of the co-hosting group',
    {isInGroup: false, requiresManualApprovalToJoin: true},
    'IDLE',
  ],
  ['must join one of the co-hosting groups', {...outside, event: shared('accepted')}, 'COLLAB'],
  [
    'can register while their group is only asked to co-host',
    {...outside, event: shared('invited')},
    'IDLE',
  ],
  [
    'can check in from half an hour before the start',
    {...duringCheckIn, going: GOING},
    'CHECKIN_AVAILABLE',
  ],
  [
    'can still cancel a registration that is charged later',
    {going: GOING, isBilledLater: true, now: start},
    'IDLE',
  ],
  [
    'can’t check in from the waitlist',
    {...duringCheckIn, going: GOING, isWaitlisted: true},
    'IDLE',
  ],
  [
    'needs priority access, also during check-in',
    {...duringCheckIn, canRsvpNow: false},
    'REQUIRES_PRIORITY_ACCESS',
  ],
  ['keeps an earlier RSVP without priority access', {canRsvpNow: false, going: INTERESTED}, 'IDLE'],
  [
    'needs no priority access as a host',
    {...duringCheckIn, canRsvpNow: false, isHost: true},
    'IDLE',
  ],
  [
    'can open the chat after attending a co-hosted event',
    {
      checkedIn: true,
      event: shared('accepted'),
      now: start + 2 * HOUR,
    },
    'REVIEW_ATTENDED_COLLAB_EVENT',
  ],
])('the user %s', (_, given, expected) => {
  const state = chooseEventAction(facts(given))
  expect(state).toBe(EventActionState[expected as keyof typeof EventActionState])
})

it('keeps the order of the check-in list, and adds new attendees at the end', () => {
  const person = (fullName: string, fields = {}) => ({fullName, going: GOING, ...fields})
  const first = {a: person('Zoë'), b: person('Ann'), h: person('Host', {hosting: true})}
  const hosts = new Set(['h'])
  const opened = updateSnapshot(null, first, hosts)
  expect(opened.going).toEqual(['h', 'b', 'a'])
  const later = {
    ...first,
    a: person('Zoë', {going: 'no'}),
    c: person('Abe Zola'),
    d: person('Eve', {checkedIn: true}),
  }
  const updated = updateSnapshot(opened, later, hosts)
  expect(updated).toEqual({going: ['h', 'b', 'a', 'c'], others: ['d']})
  expect(updateSnapshot(updated, later, hosts)).toBe(updated)
  const found = buildAttendanceRows(updated, later, 'zo')
  expect(found.slice(1)).toEqual([
    {kind: 'person', userId: 'a'},
    {kind: 'person', userId: 'c'},
  ])
})

it('counts guests with an account once in the section titles', () => {
  const guests = {x: {fullName: 'Ann', userId: 'ann'}, y: {fullName: 'Ben'}}
  const lists = {going: ['me', 'ann'], interested: [], invited: [], notGoing: [], waitlisted: []}
  const sections = buildRsvpSections(
    [
      {goingStatus: GOING, id: 'going'},
      {goingStatus: INTERESTED, id: 'interested'},
    ],
    lists,
    {me: {going: GOING, guests}},
  )
  expect(sections.map(({count, descriptor}) => [descriptor.id, count])).toEqual([['going', 3]])
})
