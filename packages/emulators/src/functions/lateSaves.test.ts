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
