import {joinGroup, leaveGroup} from '../records/groupMembers.ts'
import {openTestWorld} from '../testWorld.ts'

const group = 'sample-runners'
const leader = 'sample-leader'
const [other, third] = ['sample-member', 'sample-neighbour-03']

type Test = ReturnType<typeof openTestWorld>
type Save = {
  /** another user's change, between the first request and its retry, or before a late request */
  changeByOther: (test: Test) => unknown
  data: object
  name: string
  /** whether the other user's change is still stored */
  isOtherChangeStored: (test: Test) => unknown
}

const adminRole = ({world}: Test) => {
  const roles = world.database.read<Record<string, {roleType?: string}>>(`communityRoles/${group}`)
  const [id = ''] = Object.entries(roles ?? {}).find(([, role]) => role.roleType === 'admin') ?? []
  return id
}

const weekly = 'events/v2/sample-weekly'
const permissionsOf = ({world}: Test) => {
  const roles = world.database.read<Record<string, {permissions?: object}>>(
    `communityRoles/${group}`,
  )
  const listRolesWith = (permission: string) =>
    Object.entries(roles ?? {}).flatMap(([id, {permissions = {}}]) =>
      permission in permissions ? [id] : [],
    )
  return {
    benefitsWriteRoleIds: listRolesWith('benefitsWrite'),
    checkInReadRoleIds: listRolesWith('checkInsRead'),
    eventsCreateRoleIds: listRolesWith('eventsCreate'),
    eventsWriteRoleIds: listRolesWith('eventsWrite'),
    invitesCreateRoleIds: listRolesWith('invitesCreate'),
    pagesWriteRoleIds: listRolesWith('pagesWrite'),
    topicsCreateRoleIds: listRolesWith('topicsCreate'),
  }
}
const savePermissions = (test: Test, changes: object) =>
  test.call(leader, 'api-update', {
    ...permissionsOf(test),
    ...changes,
    communityId: group,
    type: 'rolePermissions',
  })

const memberRequest = {communityId: group, memberUserId: third, type: 'communityMember'}

/** Each request is either retried after another user's change, or arrives after it. */
const saves: Record<string, (test: Test) => Save> = {
  'a role’s holders': test => {
    const roleId = adminRole(test)
    const admins = `communityRoleMembers/${group}/${roleId}`
    test.world.database.write({[`${admins}/${third}`]: true})
    const asRead = {userIds: [leader, third]}
    return {
      changeByOther: ({call}) =>
        call(leader, 'api-remove', {roleId, type: 'roleMember', userId: third}),
      data: {asRead, name: 'Admin', roleId, type: 'role', userIds: [leader, third, other]},
      name: 'api-update',
      isOtherChangeStored: ({world}) => world.database.read(`${admins}/${third}`) === null,
    }
  },
  'an event’s hosts': ({world}) => {
    const hosts = {[leader]: true, [third]: true}
    world.database.write({[`${weekly}/hostUserIds`]: hosts})
    const event = {eventId: 'sample-weekly', type: 'event'}
    const edit = (updates: object) => ({...event, updates})
    return {
      changeByOther: ({call}) =>
        call(leader, 'api-update', edit({hostUserIds: {[leader]: true}, location: 'New Pier'})),
      data: {
        ...edit({hostUserIds: {...hosts, [other]: true}, location: 'Old Ferry Pier'}),
        asRead: {hostUserIds: hosts, location: 'Old Ferry Pier'},
      },
      name: 'api-update',
      isOtherChangeStored: () =>
        world.database.read(`${weekly}/hostUserIds/${third}`) === null &&
        world.database.read(`${weekly}/location`) === 'New Pier',
    }
  },
  'an event’s time': ({world}) => {
    const timestamp = world.database.read<number>(`${weekly}/timestamp`) ?? 0
    const moveTo = (start: number) => ({
      eventId: 'sample-weekly',
      type: 'event',
      updates: {timestamp: start, timestampEnd: start + 1000},
    })
    return {
      changeByOther: ({call}) => call(leader, 'api-update', moveTo(timestamp + 2000)),
      data: {...moveTo(timestamp + 1000), asRead: {timestamp}},
      name: 'api-update',
      isOtherChangeStored: () => world.database.read(`${weekly}/timestamp`) === timestamp + 2000,
    }
  },
  'the removal of a guest': ({world}) => {
    const path = `eventAttendance/v2/sample-weekly/${third}`
    const {timestampLastModified} = world.database.read<{timestampLastModified: number}>(path)!
    const removal = {eventId: 'sample-weekly', rsvpStatus: '', userId: third}
    return {
      changeByOther: async ({call}) => {
        await call(leader, 'events-updateOneRsvp', removal)
        await call(leader, 'events-updateOneRsvp', {...removal, rsvpStatus: 'yes'})
      },
      data: {...removal, asRead: {timestampLastModified}},
      name: 'events-updateOneRsvp',
      isOtherChangeStored: () => world.database.read(`${path}/going`) === 'yes',
    }
  },
  'a private chat’s moderators and name': ({world}) => {
    const threadId = 'sample-captains-table'
    const [captain = ''] = Object.keys(
      world.database.read<object>('communityRoleMembers/sample-runners/sample-captains')!,
    )
    const chatName = world.database.read(`threads/${threadId}/name`)
    return {
      changeByOther: async ({call}) => {
        await call(leader, 'api-remove', {threadId, type: 'chatMember', userId: captain})
        await call(leader, 'chat-updateChat', {chatName: 'Pacers', threadId})
      },
      data: {addedModeratorIds: [captain], asRead: {chatName, userIds: [captain]}, threadId},
      name: 'chat-updateChat',
      isOtherChangeStored: () =>
        world.database.read(`chatMembers/${threadId}/members/${captain}`) === null &&
        world.database.read(`threads/${threadId}/name`) === 'Pacers',
    }
  },
  'paid membership settings': ({world}) => {
    const settings = {freeTrialNumDays: 14, leaderMessage: {}, membershipType: 'required'}
    const save = (changes: object) => ({
      communityId: 'sample-choir',
      updates: {active: true, ...settings, ...changes},
    })
    return {
      changeByOther: ({call}) =>
        call(
          leader,
          'stripe-updatePaidMembershipSettings',
          save({leaderMessage: {body: 'Sing!'}, membershipType: 'supporting'}),
        ),
      data: {...save({freeTrialNumDays: 30}), asRead: settings},
      name: 'stripe-updatePaidMembershipSettings',
      isOtherChangeStored: () =>
        world.database.read('stripe/subscriptions/groupSettings/sample-choir/membershipType') ===
        'supporting',
    }
  },
  'a plan’s description': ({world}) => {
    const plan = {description: '', label: 'Soloist', roleIds: [], userVisible: true}
    const save = (changes: object) => ({
      communityId: 'sample-choir',
      planId: 'choir-soloist',
      type: 'membershipPlan',
      updates: {...plan, ...changes},
    })
    const path = 'stripe/subscriptions/groupSettings/sample-choir/membershipPlans/choir-soloist'
    world.database.write({[`${path}/description`]: null})
    return {
      changeByOther: ({call}) => call(leader, 'api-update', save({label: 'Star'})),
      data: {...save({description: 'New'}), asRead: plan},
      name: 'api-update',
      isOtherChangeStored: () => world.database.read(`${path}/name`) === 'Star',
    }
  },
  'a benefit’s description': ({world}) => {
    const benefitId = 'sample-benefit-lockers'
    const path = `benefits/${benefitId}`
    const original = world.database.read<{description: string; name: string}>(path)!
    const save = (benefit: object) => ({benefit, benefitId, type: 'benefit'})
    return {
      changeByOther: ({call}) => call(leader, 'api-update', save({name: 'Four lockers'})),
      data: {...save({...original, description: 'New', order: undefined}), asRead: original},
      name: 'api-update',
      isOtherChangeStored: () => world.database.read(`${path}/name`) === 'Four lockers',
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
      changeByOther: () => savePermissions(test, {pagesWriteRoleIds: [roleId]}),
      data: {
        ...asRead,
        asRead,
        communityId: group,
        invitesCreateRoleIds: ['hosts'],
        type: 'rolePermissions',
      },
      name: 'api-update',
      isOtherChangeStored: ({world}) =>
        world.database.read(`${hosts}/permissions/pagesWrite`) === null,
    }
  },

  'a permission that another leader opens to all members': test => {
    const roleId = adminRole(test)
    test.world.database.write({
      [`communityRoles/${group}/hosts`]: {id: 'hosts', order: 9, roleType: 'custom'},
    })
    const asRead = {...permissionsOf(test), pagesWriteRoleIds: [roleId]}
    return {
      changeByOther: () => savePermissions(test, {pagesWriteRoleIds: []}),
      data: {
        ...asRead,
        asRead,
        communityId: group,
        pagesWriteRoleIds: [roleId, 'hosts'],
        type: 'rolePermissions',
      },
      name: 'api-update',
      isOtherChangeStored: () => permissionsOf(test).pagesWriteRoleIds.length === 0,
    }
  },

  'a member’s roles': test => {
    const roleId = adminRole(test)
    return {
      changeByOther: async ({call}) => {
        await call(leader, 'api-update', {...memberRequest, addedRoleIds: [roleId]})
        await call(leader, 'api-remove', {roleId, type: 'roleMember', userId: third})
      },
      data: {...memberRequest, addedRoleIds: [roleId], asRead: {rolesReadAt: Date.now()}},
      name: 'api-update',
      isOtherChangeStored: ({world}) =>
        world.database.read(`communityRoleMembers/${group}/${roleId}/${third}`) === null,
    }
  },

  'a member’s title': () => ({
    changeByOther: ({call}) => call(leader, 'api-update', {...memberRequest, title: 'Captain'}),
    data: {...memberRequest, asRead: {title: ''}, title: 'Host'},
    name: 'api-update',
    isOtherChangeStored: ({world}) =>
      world.database.read(`communityMembers/${group}/${third}/title`) === 'Captain',
  }),

  'a member’s removal': ({world: {database}}) => {
    const member = `communityMembers/${group}/${third}`
    const joinTimestamp = database.read<number>(`${member}/joinTimestamp`)
    return {
      changeByOther: () => {
        leaveGroup(database, group, third)
        joinGroup(database, group, third)
      },
      data: {...memberRequest, asRead: {joinTimestamp}},
      name: 'api-remove',
      isOtherChangeStored: () => database.read(member) !== null,
    }
  },

  'a group’s profile': ({world: {database}}) => {
    const description = `communityProfiles/${group}/description`
    return {
      changeByOther: () => database.write({[description]: 'By another leader'}),
      data: {
        asRead: {description: database.read(description)},
        communityId: group,
        communityProfile: {description: 'Late'},
      },
      name: 'community-updateCommunityProfile',
      isOtherChangeStored: () => database.read(description) === 'By another leader',
    }
  },
}

describe.each(Object.entries(saves))('saving %s', (_, prepare) => {
  it('doesn’t overwrite a later change when it is retried after a lost response', async () => {
    const test = openTestWorld()
    const {changeByOther, data, name, isOtherChangeStored} = prepare(test)
    const save = () => test.call(leader, name, {...data, __context: {requestId: 'one'}})
    const answer = await save()
    await changeByOther(test)
    expect(await save()).toEqual(answer)
    expect(isOtherChangeStored(test)).toBe(true)
  })

  it('doesn’t overwrite an earlier change when it arrives late', async () => {
    const test = openTestWorld()
    const {changeByOther, data, name, isOtherChangeStored} = prepare(test)
    await changeByOther(test)
    const outcome = await test.call(leader, name, data).then(
      () => 'saved',
      (error: {details?: {reason?: string}}) => error.details?.reason,
    )
    expect(['changed-meanwhile', 'saved']).toContain(outcome)
    expect(isOtherChangeStored(test)).toBe(true)
  })
})

it('updates a new role when its form is edited after a lost response, ignoring trailing spaces', async () => {
  const {call, world} = openTestWorld()
  const save = (name: string) =>
    call(leader, 'api-create', {communityId: group, name, requestId: 'form', type: 'role'})
  const roleId = await save('Bass ')
  expect(await save('Bass voices ')).toBe(roleId)
  expect(world.database.read(`communityRoles/${group}/${String(roleId)}/name`)).toBe('Bass voices')
})
