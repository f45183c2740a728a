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

/** Each user is named after their only permission. The columns of the table below are in this order. */
const users = [
  'topicsCreate',
  'eventsCreate',
  'eventsWrite',
  'invitesCreate',
  'benefitsWrite',
  'pagesWrite',
  'checkInsRead',
  'noPermission',
]

beforeAll(() => {
  for (const permission of users) {
    const role = {
      communityId,
      id: permission,
      name: permission,
      order: 9,
      permissions: {[permission]: true},
    }
    joinGroup(database, communityId, permission)
    database.write({
      [`communityRoleMembers/${communityId}/${permission}/${permission}`]: true,
      [`communityRoles/${communityId}/${permission}`]: {...role, roleType: 'custom'},
      [`userSettings/${permission}/emailAddress`]: `${permission}@example.com`,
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
  const answers = await Promise.allSettled(users.map(act))
  expect(answers.map(({status}) => (status === 'fulfilled' ? '✓' : '-')).join('')).toBe(expected)
})
