import {openTestWorld} from '../testWorld.ts'

const communityId = 'sample-runners'
const leader = 'sample-leader'
const captain = 'sample-neighbour-11'
const newcomer = 'sample-neighbour-02'
const roleId = 'sample-captains'

it.each<[string, string[], string, object]>([
  [
    'a user who gets a role',
    [`userSettings/${newcomer}`],
    'api-update',
    {addedRoleIds: [roleId], communityId, memberUserId: newcomer, type: 'communityMember'},
  ],
  [
    'a user who loses a role',
    [`userSettings/${captain}`],
    'api-remove',
    {roleId, type: 'roleMember', userId: captain},
  ],
  [
    'a user who loses all roles by a ban',
    [`userSettings/${captain}`],
    'members-banMember',
    {communityId, memberId: captain},
  ],
  [
    'a group whose permissions change',
    [`communities/${communityId}`, `userSettings/${captain}`],
    'api-update',
    {communityId, topicsCreateRoleIds: [roleId], type: 'rolePermissions'},
  ],
])('makes devices reload the roles of %s', async (_, expected, name, payload) => {
  const {call, world} = openTestWorld()
  const records = [
    `communities/${communityId}`,
    `userSettings/${captain}`,
    `userSettings/${newcomer}`,
  ]
  world.database.write(Object.fromEntries(records.map(path => [`${path}/rolesChangedAt`, null])))
  await call(leader, name, payload)
  const changed = records.filter(path => world.database.read(`${path}/rolesChangedAt`))
  expect(changed).toEqual(expected)
})
