import {createGroup} from '../../records/createGroup.ts'
import {joinGroup, leaveGroup} from '../../records/groupMembers.ts'
import {openTestWorld} from '../../testWorld.ts'
import {samplePeople} from '../../samples/samplePeople.ts'

type Feed = {groups: {communityId: string; contactsInGroup: {userId: string}[]}[]}

const {userId} = samplePeople.visitor
let {call, world} = openTestWorld()

const readFriendsByGroup = async () => {
  const {groups} = await call<Feed>(userId, 'api-fetch', {type: 'discoveryFeed'})
  return Object.fromEntries(
    groups.map(group => [group.communityId, group.contactsInGroup.map(contact => contact.userId)]),
  )
}

beforeEach(() => {
  ;({call, world} = openTestWorld())
})

const ben = 'sample-neighbour-02'
const group = 'sample-paddlers'

it('lists public groups with contacts of the user, most contacts first', async () => {
  const friends = await readFriendsByGroup()
  const counts = Object.values(friends).map(({length}) => length)
  expect(counts).toEqual(counts.toSorted((left, right) => right - left))
  expect(counts.at(-1)).toBeGreaterThan(0)
  expect(friends[group]).toContain(ben)
  expect(friends).not.toHaveProperty('sample-supper')
})

it.each([
  ['blocked the user', {[`userBlocks/${ben}/${userId}`]: 1}],
  ['is blocked by the user', {[`userBlocks/${userId}/${ben}`]: 1}],
  ['hides the group on their profile', {[`userProfiles/${ben}/groups/${group}`]: null}],
  [
    'has another country’s number with the same last digits',
    {[`userSettings/${ben}/phoneNumber`]: '+446465550102'},
    true,
  ],
])('doesn’t list a contact who %s', async (_, change, isWhole = false) => {
  const number = isWhole ? '+16465550102' : '6465550102'
  world.database.write({[`uploadedContacts/${userId}`]: {phone: {[number]: 'Ben'}}})
  expect((await readFriendsByGroup())[group]).toEqual([ben])
  world.database.write(change)
  expect((await readFriendsByGroup())[group]).toBeUndefined()
})

it('doesn’t list groups that have banned the user', async () => {
  expect(await readFriendsByGroup()).toHaveProperty(group)
  world.database.write({[`communityBans/${group}/${userId}`]: 1})
  expect(await readFriendsByGroup()).not.toHaveProperty(group)
})

it('uses names from the user’s address book, so that random numbers reveal no names', async () => {
  world.database.write({[`uploadedContacts/${userId}`]: {phone: {'+16465550102': 'Number 102'}}})
  expect(await call(userId, 'api-fetch', {type: 'discoveryFeed'})).toMatchObject({
    groups: expect.arrayContaining([
      expect.objectContaining({
        communityId: group,
        contactsInGroup: [expect.objectContaining({fullName: 'Number 102'})],
      }),
    ]),
  })
})

it('counts groups that the last visit didn’t show', () => {
  const {database} = world
  const contacts = {'+12025550102': 'Kenji', '+16465550102': 'Ben'}
  database.write({[`uploadedContacts/${userId}`]: {phone: contacts}})
  const readBadge = () => database.readNumber(`inAppBadges/${userId}/newDiscoveryGroups`)
  expect(readBadge()).toBeGreaterThan(1)
  const communityId = createGroup(database, {
    name: 'Night owls',
    ownerId: ben,
    settings: {isPrivate: true},
  })
  database.write({
    [`userImpressions/${userId}/GroupDiscoveryScreen/lastTimestamp`]: Date.now(),
  })
  expect(readBadge()).toBe(0)
  // The feed still lists Ben's group, thanks to a contact who joined after the visit.
  joinGroup(database, group, 'sample-member', {joinedAt: Date.now() + 1})
  database.write({[`userBlocks/${userId}/${ben}`]: 1})
  expect(readBadge()).toBe(0)
  database.write({[`userBlocks/${userId}/${ben}`]: null})
  database.write({[`communities/${communityId}/settings/isPrivate`]: false})
  expect(readBadge()).toBe(1)
  joinGroup(database, communityId, userId)
  expect(readBadge()).toBe(0)
  leaveGroup(database, communityId, userId)
  expect(readBadge()).toBe(0)
})

it.each([
  ['the user blocks a contact', `userBlocks/${userId}/${ben}`, 1],
  ['a contact blocks the user', `userBlocks/${ben}/${userId}`, 1],
  ['a contact changes their phone number', `userSettings/${ben}/phoneNumber`, '+16465550199'],
  ['a group bans the user', `communityBans/${group}/${userId}`, 1],
])('updates the number of new groups when %s', async (_, path, value) => {
  const {database} = world
  database.write({[`uploadedContacts/${userId}`]: {phone: {'+16465550102': 'Ben'}}})
  const readBadge = () => database.readNumber(`inAppBadges/${userId}/newDiscoveryGroups`)
  const [former, formerCount] = [database.read(path), readBadge()]
  database.write({[path]: value})
  expect(readBadge()).toBeLessThan(formerCount)
  expect(readBadge()).toBe(Object.keys(await readFriendsByGroup()).length)
  database.write({[path]: former})
  expect(readBadge()).toBe(formerCount)
})

it('counts a group again when its only member returns', async () => {
  const {database} = world
  database.write({[`uploadedContacts/${userId}`]: {phone: {'+16465550102': 'Ben'}}})
  const readBadge = () => database.readNumber(`inAppBadges/${userId}/newDiscoveryGroups`)
  const formerCount = readBadge()
  const communityId = createGroup(database, {name: 'Night owls', ownerId: ben})
  expect(readBadge()).toBe(formerCount + 1)
  await call(ben, 'api-remove', {communityId, type: 'communityMember'})
  expect(readBadge()).toBe(formerCount)
  await call(ben, 'members-joinCommunity', {communityId})
  expect(readBadge()).toBe(formerCount + 1)
})

it.each([
  ['New York', {lat: 40.7, long: -74}, 'sample-runners', 7],
  ['Tokyo', {lat: 35.7, long: 139.8}, 'sample-kitchen', 5],
  ['the sea', {lat: 1, long: 1}, undefined, 0],
])('finds groups near %s, nearest first', async (_, place, first, count) => {
  type Found = {results: {communityId: string}[]}
  const {results} = await call<Found>(userId, 'groupDiscovery-fetchGroupsByLocation', place)
  expect(results).toHaveLength(count)
  expect(results[0]?.communityId).toBe(first)
})

it('finds a group by the name of its city', async () => {
  world.database.write({'communityProfiles/sample-choir/locationName': 'somewhere in new york'})
  const place = {lat: 40.7, long: -74}
  expect(await call(userId, 'groupDiscovery-fetchGroupsByLocation', place)).toMatchObject({
    results: expect.arrayContaining([{communityId: 'sample-choir'}]),
  })
})

it('creates one private group if the same request is sent repeatedly', async () => {
  type Created = {communityId: string}
  const createGroup = () =>
    call<Created>(userId, 'community-createCommunity', {name: 'Night owls', requestId: 'request-1'})
  const {communityId} = await createGroup()
  expect((await createGroup()).communityId).toBe(communityId)
  expect(world.database.read(`communityProfiles/${communityId}/isPrivate`)).toBe(true)
  expect(world.database.read(`communitySearchIndex/${communityId}`)).toBeNull()
  expect(world.database.read(`userSettings/${userId}/newGroupIds`)).toBeNull()
})
