import {RsvpStatus} from '@/model/events/eventRecords'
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
const partner = {collaborators: {other: {status: 'accepted'}}}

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
const atTheDoor = {now: start - 30 * MINUTE}

it.each<[string, Partial<EventActionFacts>, string]>([
  ['registers', {}, 'IDLE'],
  [
    'asks to join a group with a closed door',
    {...outside, requiresManualApprovalToJoin: true},
    'REQUIRES_APPROVAL_TO_JOIN',
  ],
  [
    'buys a membership first',
    {...outside, requiresPaidMembership: true},
    'REQUIRES_PAID_MEMBERSHIP',
  ],
  [
    'stays registered when their group no longer holds it',
    {...outside, going: GOING, requiresManualApprovalToJoin: true, requiresPaidMembership: true},
    'IDLE',
  ],
  [
    'keeps a place when the membership is over',
    {going: GOING, isMemberOrCollabMember: false, requiresPaidMembership: true},
    'IDLE',
  ],
  [
    'joins nothing as a member of the other group',
    {isInGroup: false, requiresManualApprovalToJoin: true},
    'IDLE',
  ],
  ['checks in from half an hour before', {...atTheDoor, going: GOING}, 'CHECKIN_AVAILABLE'],
  [
    'may still cancel what is charged later',
    {going: GOING, isBilledLater: true, now: start},
    'IDLE',
  ],
  ['waits instead of checking in', {...atTheDoor, going: GOING, isWaitlisted: true}, 'IDLE'],
  [
    'needs priority access, at the door too',
    {...atTheDoor, canRsvpNow: false},
    'REQUIRES_PRIORITY_ACCESS',
  ],
  ['keeps a place that was taken before', {canRsvpNow: false, going: INTERESTED}, 'IDLE'],
  ['hosts, whatever is asked of others', {...atTheDoor, canRsvpNow: false, isHost: true}, 'IDLE'],
  [
    'looks back on an event of two groups',
    {
      checkedIn: true,
      event: {communityId: 'g', timestamp: start, timestampEnd: start + HOUR, ...partner},
      now: start + 2 * HOUR,
    },
    'REVIEW_ATTENDED_COLLAB_EVENT',
  ],
])('whoever looks at an event %s', (_, given, expected) => {
  const state = chooseEventAction(facts(given))
  expect(state).toBe(EventActionState[expected as keyof typeof EventActionState])
})

it('keeps the rows of the list at the door, and adds newcomers at its end', () => {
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

it('counts guests with an account once in the titles of the answers', () => {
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
