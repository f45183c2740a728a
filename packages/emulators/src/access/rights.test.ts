import {isAllowed} from '../accessRules.ts'
import {toPath} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {openTestWorld, personOf} from '../testWorld.ts'

const communityId = 'sample-runners'
const eventId = 'sample-yoga'
const benefit = {communityId, name: 'Tea'}
const emails = ['friend@example.com']
const topic = `communities/${communityId}/communityThreads/sample-saturdays`

const {call, world} = openTestWorld()
const {database} = world

/** Each of these members has exactly one permission; the last one has none. */
const holders = [
  'topicsCreate',
  'eventsCreate',
  'eventsWrite',
  'invitesCreate',
  'benefitsWrite',
  'pagesWrite',
  'checkInsRead',
  'nothing',
]

beforeAll(() => {
  for (const right of holders) {
    const role = {communityId, id: right, name: right, order: 9, permissions: {[right]: true}}
    joinGroup(database, communityId, right)
    database.write({
      [`communityRoleMembers/${communityId}/${right}/${right}`]: true,
      [`communityRoles/${communityId}/${right}`]: {...role, roleType: 'custom'},
      [`userSettings/${right}/emailAddress`]: `${right}@example.com`,
    })
  }
})

const write = (path: string, value: unknown) => async (userId: string) => {
  if (!isAllowed(world, 'write', toPath(path), personOf(userId), value)) throw new Error('refused')
}
const ask = (name: string, data: object) => (userId: string) =>
  call(userId, name, {communityId, ...data})
const plan = (eventType: string) =>
  ask('events-createEvent', {
    event: {communityId, name: 'Walk', timestamp: Date.now() + HOUR},
    eventType,
  })

it.each([
  ['start a topic', '✓-------', ask('threads-createTopic', {title: 'Routes'})],
  ['rename another user’s topic', '--------', write(`${topic}/name`, 'Mine')],
  ['create an event', '-✓------', plan('live')],
  ['create a draft', '-✓------', plan('draft')],
  [
    'change another user’s event',
    '--✓-----',
    ask('api-update', {eventId, type: 'event', updates: {name: 'Yoga'}}),
  ],
  [
    'remove somebody from the attendance list',
    '--✓-----',
    ask('events-updateOneRsvp', {eventId, rsvpStatus: '', userId: 'sample-neighbour-01'}),
  ],
  ['invite to the group', '---✓----', ask('invites-sendGroupInviteEmails', {emails})],
  ['invite to an event', '--✓✓----', ask('events-sendEventInviteEmails', {emails, eventId})],
  ['add a benefit', '----✓---', ask('api-create', {benefit, type: 'benefit'})],
  [
    'change a benefit',
    '----✓---',
    ask('api-update', {benefit, benefitId: 'sample-benefit-coffee', type: 'benefit'}),
  ],
  ['change a page', '-----✓--', write('documents/sample-page-routes/title', 'Ways')],
  ['change role permissions', '--------', ask('api-update', {type: 'rolePermissions'})],
  ['export the attendance list', '--------', ask('events-exportAttendeeData', {eventId})],
])('%s', async (_, expected, act) => {
  const answers = await Promise.allSettled(holders.map(act))
  expect(answers.map(({status}) => (status === 'fulfilled' ? '✓' : '-')).join('')).toBe(expected)
})
