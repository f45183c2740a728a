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
