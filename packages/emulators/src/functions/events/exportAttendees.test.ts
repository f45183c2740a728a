import {DAY} from '../../durations.ts'
import {openTestWorld} from '../../testWorld.ts'

it.each([
  ['en', 'Deleted account'],
  ['ja', '削除されたアカウント'],
])('lists deleted accounts by a placeholder name (%s), with their guests', async (locale, name) => {
  const {call, printed, world} = openTestWorld()
  const [leader, member, eventId] = ['sample-leader', 'sample-member', 'past']
  const event = {communityId: 'sample-runners', eventId, name: 'Regatta', timestamp: 1}
  world.database.write({
    [`eventAttendance/v2/${eventId}/${member}`]: {
      going: 'yes',
      guests: {ann: {fullName: 'Ann'}},
    },
    [`events/v2/${eventId}`]: event,
  })
  await call(member, 'user-deleteAccount')
  await call(leader, 'events-exportAttendeeData', {eventId, locale})
  const rows = printed.at(-1)?.split('\n') ?? []
  expect(rows.some(row => row.startsWith(`${name},,`))).toBe(true)
  expect(rows.some(row => row.startsWith(`Ann,${name},`))).toBe(true)
})

it.each([
  ['past', 1, ['Maya', 'Kenji']],
  ['coming', Date.now() + DAY, ['Kenji']],
])('marks who was present at a %s event, with its hosts', async (eventId, timestamp, names) => {
  const {call, printed, world} = openTestWorld()
  world.database.write({
    [`eventAttendance/v2/${eventId}`]: {
      'sample-leader': {fullName: 'Maya', going: 'yes', hosting: true},
      'sample-member': {checkedIn: true, fullName: 'Kenji', going: 'yes'},
      'sample-visitor': {fullName: 'Noor', going: 'yes'},
    },
    [`events/v2/${eventId}`]: {
      communityId: 'sample-runners',
      eventId,
      hostUserIds: {'sample-leader': true},
      name: 'Regatta',
      timestamp,
    },
  })
  await call('sample-leader', 'events-exportAttendeeData', {eventId, locale: 'en'})
  const present =
    printed
      .at(-1)
      ?.split('\n')
      .filter(row => row.includes('✓')) ?? []
  expect(present.map(row => row.split(',', 1)[0])).toEqual(names)
})
