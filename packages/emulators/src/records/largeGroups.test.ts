import {DAY} from '../durations.ts'
import {processDueMemberships} from '../payments/processMemberships.ts'
import {openTestWorld} from '../testWorld.ts'
import {createGroup} from './createGroup.ts'
import {updateAllMembersVisibility} from './presence.ts'

const leader = 'sample-leader'
const status = 'stripe/subscriptions/membershipStatus'

/** Creates a group with the given number of members, and a function that counts database writes. */
const openGroup = (size: number) => {
  const {call, world} = openTestWorld()
  const {database} = world
  const group = createGroup(database, {name: 'Runners', ownerId: leader})
  const ids = Array.from({length: size}, (_, id) => `runner-${id}`)
  const joinTimestamp = Date.now() - DAY
  const member = {fullName: 'Aiko', joinTimestamp, lastActiveTimestamp: joinTimestamp}
  for (const id of ids) {
    database.write({
      [`communityActiveMembers/${group}/${id}`]: member,
      [`communityMembers/${group}/${id}`]: member,
      [`userSettings/${id}`]: {communities: {[group]: true}, fullName: 'Aiko'},
    })
  }
  const countWrites = async (work: () => unknown) => {
    let writes = 0
    const stop = database.onChange(() => (writes += 1))
    await work()
    stop()
    return writes
  }
  return {call, countWrites, database, group, ids, world}
}
type Group = ReturnType<typeof openGroup>

it.each<[string, (group: Group) => unknown]>([
  [
    'an announcement that mentions everybody',
    ({call, database, group}) =>
      call(leader, 'threads-sendNewMessage', {
        message: {content: 'Hello', flags: {announce: true}, ownerId: leader},
        messageId: 'm1',
        threadId: database.read(`communities/${group}/announcementThreadId`),
      }),
  ],
  [
    'a user who joins and leaves',
    async ({call, group}) => {
      await call('sample-visitor', 'members-joinCommunity', {communityId: group})
      await call('sample-visitor', 'api-remove', {communityId: group, type: 'communityMember'})
    },
  ],
  [
    'members who become inactive',
    ({world}) => updateAllMembersVisibility(world, Date.now() + 40 * DAY),
  ],
  [
    'trials that end at the same time',
    ({database, group, ids, world}) => {
      const trial = {currentPeriodEndTimestamp: 1, status: 'trialing'}
      database.write(Object.fromEntries(ids.map(id => [`${status}/${group}/${id}`, trial])))
      processDueMemberships(world)
    },
  ],
])('needs the same number of writes for large and small groups: %s', async (_, work) => {
  const [few, many] = [openGroup(3), openGroup(30)]
  const writes = await few.countWrites(() => work(few))
  expect(writes).toBeGreaterThan(0)
  expect(await many.countWrites(() => work(many))).toBe(writes)
})
