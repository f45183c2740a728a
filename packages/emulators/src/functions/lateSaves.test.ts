import {joinGroup, leaveGroup} from '../records/groupMembers.ts'
import {openTestWorld} from '../testWorld.ts'

const group = 'sample-runners'
const leader = 'sample-leader'
const [other, third] = ['sample-member', 'sample-neighbour-03']

type Test = ReturnType<typeof openTestWorld>
type Save = {
  /** what somebody else does, between the first request and the second, or before a late one */
  cross: (test: Test) => unknown
  data: object
  name: string
  /** what the other one has made of the record */
  stands: (test: Test) => unknown
}

const adminRole = ({world}: Test) => {
  const roles = world.database.read<Record<string, {roleType?: string}>>(`communityRoles/${group}`)
  const [id = ''] = Object.entries(roles ?? {}).find(([, role]) => role.roleType === 'admin') ?? []
  return id
}

const permissionsOf = ({world}: Test) => {
  const roles = world.database.read<Record<string, {permissions?: object}>>(
    `communityRoles/${group}`,
  )
  const granting = (permission: string) =>
    Object.entries(roles ?? {}).flatMap(([id, {permissions = {}}]) =>
      permission in permissions ? [id] : [],
    )
  return {
    benefitsWriteRoleIds: granting('benefitsWrite'),
    checkInReadRoleIds: granting('checkInsRead'),
    eventsCreateRoleIds: granting('eventsCreate'),
    eventsWriteRoleIds: granting('eventsWrite'),
    invitesCreateRoleIds: granting('invitesCreate'),
    pagesWriteRoleIds: granting('pagesWrite'),
    topicsCreateRoleIds: granting('topicsCreate'),
  }
}
const savePermissions = (test: Test, changes: object) =>
  test.call(leader, 'api-update', {
    ...permissionsOf(test),
    ...changes,
    communityId: group,
    type: 'rolePermissions',
  })

const ofMember = {communityId: group, memberUserId: third, type: 'communityMember'}

/** Each is sent, crossed by somebody else, and sent again; or arrives only when it was crossed. */
const saves: Record<string, (test: Test) => Save> = {
  'a role’s holders': test => {
    const roleId = adminRole(test)
    const admins = `communityRoleMembers/${group}/${roleId}`
    test.world.database.write({[`${admins}/${third}`]: true})
    const asRead = {userIds: [leader, third]}
    return {
      cross: ({call}) => call(leader, 'api-remove', {roleId, type: 'roleMember', userId: third}),
      data: {asRead, name: 'Admin', roleId, type: 'role', userIds: [leader, third, other]},
      name: 'api-update',
      stands: ({world}) => world.database.read(`${admins}/${third}`) === null,
    }
  },

  'roles’ permissions': test => {
    const roleId = adminRole(test)
    const hosts = `communityRoles/${group}/hosts`
    test.world.database.write({
      [hosts]: {id: 'hosts', order: 9, permissions: {pagesWrite: true}, roleType: 'custom'},
    })
    const asRead = permissionsOf(test)
    return {
      cross: () => savePermissions(test, {pagesWriteRoleIds: [roleId]}),
      data: {
        ...asRead,
        asRead,
        communityId: group,
        invitesCreateRoleIds: ['hosts'],
        type: 'rolePermissions',
      },
      name: 'api-update',
      stands: ({world}) => world.database.read(`${hosts}/permissions/pagesWrite`) === null,
    }
  },

  'a right that is opened to all members meanwhile': test => {
    const roleId = adminRole(test)
    test.world.database.write({
      [`communityRoles/${group}/hosts`]: {id: 'hosts', order: 9, roleType: 'custom'},
    })
    const asRead = {...permissionsOf(test), pagesWriteRoleIds: [roleId]}
    return {
      cross: () => savePermissions(test, {pagesWriteRoleIds: []}),
      data: {
        ...asRead,
        asRead,
        communityId: group,
        pagesWriteRoleIds: [roleId, 'hosts'],
        type: 'rolePermissions',
      },
      name: 'api-update',
      stands: () => permissionsOf(test).pagesWriteRoleIds.length === 0,
    }
  },

  'a member’s roles': test => {
    const roleId = adminRole(test)
    return {
      cross: async ({call}) => {
        await call(leader, 'api-update', {...ofMember, addedRoleIds: [roleId]})
        await call(leader, 'api-remove', {roleId, type: 'roleMember', userId: third})
      },
      data: {...ofMember, addedRoleIds: [roleId], asRead: {rolesReadAt: Date.now()}},
      name: 'api-update',
      stands: ({world}) =>
        world.database.read(`communityRoleMembers/${group}/${roleId}/${third}`) === null,
    }
  },

  'a member’s title': () => ({
    cross: ({call}) => call(leader, 'api-update', {...ofMember, title: 'Captain'}),
    data: {...ofMember, asRead: {title: ''}, title: 'Host'},
    name: 'api-update',
    stands: ({world}) =>
      world.database.read(`communityMembers/${group}/${third}/title`) === 'Captain',
  }),

  'a member’s removal': ({world: {database}}) => {
    const member = `communityMembers/${group}/${third}`
    const joinTimestamp = database.read<number>(`${member}/joinTimestamp`)
    return {
      cross: () => {
        leaveGroup(database, group, third)
        joinGroup(database, group, third)
      },
      data: {...ofMember, asRead: {joinTimestamp}},
      name: 'api-remove',
      stands: () => database.read(member) !== null,
    }
  },

  'a group’s profile': ({world: {database}}) => {
    const description = `communityProfiles/${group}/description`
    return {
      cross: () => database.write({[description]: 'By another leader'}),
      data: {
        asRead: {description: database.read(description)},
        communityId: group,
        communityProfile: {description: 'Late'},
      },
      name: 'community-updateCommunityProfile',
      stands: () => database.read(description) === 'By another leader',
    }
  },
}

describe.each(Object.entries(saves))('a save of %s', (_, prepare) => {
  it('takes nothing back that somebody has changed since, when its answer got lost', async () => {
    const test = openTestWorld()
    const {cross, data, name, stands} = prepare(test)
    const ask = () => test.call(leader, name, {...data, __context: {requestId: 'one'}})
    const answer = await ask()
    await cross(test)
    expect(await ask()).toEqual(answer)
    expect(stands(test)).toBe(true)
  })

  it('takes nothing back either when it arrives late', async () => {
    const test = openTestWorld()
    const {cross, data, name, stands} = prepare(test)
    await cross(test)
    const outcome = await test.call(leader, name, data).then(
      () => 'saved',
      (error: {details?: {reason?: string}}) => error.details?.reason,
    )
    expect(['changed-meanwhile', 'saved']).toContain(outcome)
    expect(stands(test)).toBe(true)
  })
})
