import {runMigrations} from '../migrations.ts'
import {HOUR} from '../durations.ts'
import {createGroup} from '../records/createGroup.ts'
import {joinGroup, setLeader} from '../records/groupMembers.ts'
import {readRoles} from '../records/membership.ts'
import {isGroupInactive, canReactivateGroup} from '../records/inactiveGroups.ts'
import {openFoundedGroup, openTestWorld} from '../testWorld.ts'
import {deleteUserData} from './deleteUserData.ts'

/** Opens a public group with an event, which all members but the leader have left. */
async function openLeftGroup() {
  const founded = await openFoundedGroup()
  const {call, group, leader, member, visitor, world} = founded
  const read = <T>(path: string) => world.database.read<T>(path)
  const leave = (userId: string) =>
    call(userId, 'api-remove', {communityId: group, type: 'communityMember'})
  const join = (userId: string) => call(userId, 'members-joinCommunity', {communityId: group})
  world.database.write({
    [`communities/${group}/settings`]: {isPrivate: false, newMemberApprovalPolicy: 'manual'},
  })
  const eventId = await call<string>(leader, 'events-createEvent', {
    event: {communityId: group, name: 'Walk', timestamp: Date.now() + HOUR},
    eventType: 'live',
  })
  await call(member, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: member})
  const asker = 'sample-supporter'
  const responses = {email: 'asker@example.com'}
  await call(asker, 'members-savePrivateInfo', {communityId: group, responses})
  await call(asker, 'members-requestToJoin', {communityId: group})
  await leave(member)
  await leave(visitor)
  return {...founded, asker, eventId, join, leave, read}
}

it('deactivates a group without members until its last leader comes back', async () => {
  const {asker, call, eventId, group, join, leader, leave, member, printed, read, world} =
    await openLeftGroup()
  expect(read(`communitySearchIndex/${group}`)).not.toBeNull()
  await leave(leader)
  expect(read(`communitySearchIndex/${group}`)).toBeNull()
  expect(read(`events/v2/${eventId}/canceled`)).toBe(true)
  expect(read(`inbox/notifications/${member}/event_${eventId}/type`)).toBe('Event_Canceled')
  expect(read(`communityProspects/${group}`)).toBeNull()
  expect(read(`communityMemberPrivateInfo/${group}/${asker}`)).toBeNull()
  expect(read(`userSettings/${asker}/prospectiveCommunities/${group}`)).toBeNull()
  expect(read(`inbox/notifications/${asker}/request_${group}`)).not.toBeNull()

  const refusal = {details: {reason: 'group-resting'}}
  await expect(join(member)).rejects.toMatchObject(refusal)
  await expect(call(member, 'members-requestToJoin', {communityId: group})).rejects.toMatchObject(
    refusal,
  )

  // The admin role may include the membership: then the group's page asks for no payment.
  const {id: roleId = ''} = readRoles(world.database, group)[0] ?? {}
  world.database.write({
    [`communityRoles/${group}/${roleId}/benefits/paidMembershipExempt`]: true,
  })
  const state = (userId: string) =>
    call(userId, 'api-fetch', {communityId: group, type: 'communityState'})
  expect(await state(leader)).toMatchObject({
    mayLeadAgain: true,
    roleBenefits: {paidMembershipExempt: true},
  })
  expect(await state(member)).toBeNull()

  // In the inbox only: before leaving, they were told that they get no more pushes.
  expect(read(`inbox/notifications/${leader}/resting_${group}`)).not.toBeNull()
  expect(printed.join('\n')).not.toMatch('the group rests')
  // The leader needs no approval.
  await join(leader)
  expect(read(`inbox/notifications/${leader}/resting_${group}`)).toBeNull()
  expect(read(`communityMembers/${group}/${leader}/isLead`)).toBe(true)
  expect(read(`communitySearchIndex/${group}`)).not.toBeNull()
  await call(member, 'members-requestToJoin', {communityId: group})
  await call(leader, 'members-approveCommunityProspect', {
    communityId: group,
    prospectUserId: member,
  })
})

it('restores the private topics of the last leader with their history', async () => {
  const {call, group, join, leader, member, visitor, world} = await openFoundedGroup()
  const {database} = world
  const leave = (userId: string) =>
    call(userId, 'api-remove', {communityId: group, type: 'communityMember'})
  const {id: adminRoleId = ''} =
    readRoles(database, group).find(({roleType}) => roleType === 'admin') ?? {}
  const roleId = 'helpers'
  database.write({
    [`communityRoleMembers/${group}/${roleId}/${leader}`]: true,
    [`communityRoles/${group}/${roleId}`]: {communityId: group, id: roleId, roleType: 'custom'},
  })
  setLeader(database, group, member)
  const begin = async (by: string, title: string, people: object) => {
    const data = {communityId: group, message: `${title} begins`, title, ...people}
    return (await call<{threadId: string}>(by, 'chat-createCommunityChat', data)).threadId
  }
  const byName = await begin(leader, 'By name', {userIds: [member]})
  const byRole = await begin(member, 'By role', {roleIds: [roleId]})
  const byLead = await begin(member, 'By lead', {roleIds: [adminRoleId]})
  const others = await begin(member, 'Others', {userIds: [visitor]})
  const takenOut = await begin(member, 'Taken out', {userIds: [leader]})
  const takenOutOfLead = await begin(member, 'Taken out of lead', {roleIds: [adminRoleId]})
  for (const threadId of [takenOut, takenOutOfLead]) {
    await call(member, 'chat-updateChat', {removedUserIds: [leader], threadId})
  }
  const stateOf = (threadId: string) => `userChatState/community/${group}/${leader}/${threadId}`
  database.write({[`${stateOf(byName)}/lastReadTimestamp`]: 1234})
  const topics = [byName, byRole, byLead]
  const read = () =>
    topics.map(threadId => [
      database.read(stateOf(threadId)),
      database.read(`chatMembers/${threadId}/members`),
    ])
  await leave(member)
  await leave(visitor)
  const before = structuredClone(read())
  await leave(leader)
  expect(database.read(stateOf(byName))).toBeNull()
  await join(leader)
  expect(read()).toEqual(before)
  const seen = await call<{threadId: string}[]>(leader, 'threads-fetchTopicsForCommunity', {
    communityId: group,
    types: ['chatCommunity'],
  })
  expect(seen.map(({threadId}) => threadId).toSorted()).toEqual(topics.toSorted())
  const closed = [others, takenOut, takenOutOfLead]
  expect(closed.filter(threadId => database.read(stateOf(threadId)))).toEqual([])

  // A topic of the admins still ends with that role; the others don't.
  await join(member)
  setLeader(database, group, member)
  setLeader(database, group, leader, false)
  expect(topics.map(threadId => database.read(stateOf(threadId)) !== null)).toEqual([
    true,
    true,
    false,
  ])

  // Members who come back to a group that others lead get nothing back.
  await leave(leader)
  await join(leader)
  expect(topics.map(threadId => database.read(stateOf(threadId)))).toEqual([null, null, null])
})

it('lets only the last leader reactivate a group, not former or banned ones', async () => {
  const {call, group, join, leader, member, visitor, world} = await openFoundedGroup()
  const {database} = world
  const leave = (userId: string, by = userId) =>
    call(by, 'api-remove', {communityId: group, memberUserId: userId, type: 'communityMember'})
  setLeader(database, group, member)
  await leave(leader, member)
  await leave(visitor)
  await leave(member)
  await expect(join(leader)).rejects.toMatchObject({details: {reason: 'group-resting'}})
  expect(canReactivateGroup(database, group, member)).toBe(true)
  database.write({[`communityBans/${group}/${member}`]: Date.now()})
  await expect(join(member)).rejects.toMatchObject({details: {reason: 'banned'}})
})

it('keeps a group inactive after its last leader has deleted their account', async () => {
  const {call, group, join, leader, member, visitor, world} = await openFoundedGroup()
  for (const userId of [member, visitor]) {
    await call(userId, 'api-remove', {communityId: group, type: 'communityMember'})
  }
  deleteUserData(world, leader)
  for (const userId of [member, visitor]) {
    await expect(join(userId)).rejects.toMatchObject({details: {reason: 'group-resting'}})
  }
})

it('deactivates leaderless groups at start-up, unless the last leader is still a member', () => {
  const {world} = openTestWorld()
  const {database} = world
  const leaderless = ['left', 'regained'].map(groupId => {
    createGroup(database, {groupId, name: groupId, ownerId: 'sample-leader'})
    joinGroup(database, groupId, 'sample-member')
    setLeader(database, groupId, 'sample-leader', false)
    return groupId
  })
  database.write({
    'communityMembers/left/sample-leader': null,
    'communitySearchIndex/left': {communityName: 'left'},
  })
  runMigrations(world)
  expect(leaderless.map(groupId => isGroupInactive(database, groupId))).toEqual([true, false])
  expect(database.read('communitySearchIndex/left')).toBeNull()
})

it('has no inactive sample groups', () => {
  const {database} = openTestWorld().world
  const groupIds = Object.keys(database.read<object>('communities') ?? {})
  expect(groupIds.filter(groupId => isGroupInactive(database, groupId))).toEqual([])
})
