import {openTestWorld} from '../testWorld.ts'

const communityId = 'sample-runners'
const leader = 'sample-leader'
const captain = 'sample-neighbour-11'
const newcomer = 'sample-neighbour-02'
const roleId = 'sample-captains'

it.each<[string, string, object, string[]]>([
  [
    'gets a role',
    'api-update',
    {addedRoleIds: [roleId], communityId, memberUserId: newcomer, type: 'communityMember'},
    [newcomer],
  ],
  ['loses a role', 'api-remove', {roleId, type: 'roleMember', userId: captain}, [captain]],
  [
    'has a role whose benefits change',
    'api-update',
    {eventDiscount: 0.5, name: 'Captains', roleId, type: 'role'},
    [captain],
  ],
])('notifies the devices of a user who %s', async (_, name, payload, expected) => {
  const {call, world} = openTestWorld()
  const listChanged = () =>
    [captain, newcomer].filter(id => world.database.read(`userSettings/${id}/rolesChangedAt`))
  world.database.write({
    [`userSettings/${captain}/rolesChangedAt`]: null,
    [`userSettings/${newcomer}/rolesChangedAt`]: null,
  })
  await call(leader, name, payload)
  expect(listChanged()).toEqual(expected)
})
