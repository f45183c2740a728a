import {isAllowed} from '../../accessRules.ts'
import {runMigrations} from '../../migrations.ts'
import {toPath} from '../../database/Database.ts'
import {joinGroup} from '../../records/groupMembers.ts'
import {readRoles} from '../../records/membership.ts'
import {openTestWorld, personOf} from '../../testWorld.ts'
import {samplePeople} from '../../samples/samplePeople.ts'

const communityId = 'sample-runners'
const leader = samplePeople.leader.userId
const member = samplePeople.member.userId
const visitor = samplePeople.visitor.userId
const otherLeader = 'sample-neighbour-21'
const rep = 'sample-neighbour-14'
const nominee = 'sample-neighbour-17'

let {call, printed, world} = openTestWorld()
const change = (userId: string, data: object) =>
  call(userId, 'api-update', {communityId, type: 'communityMember', ...data})
const read = (path: string) => world.database.read<unknown>(path)
const adminRoleId = () => readRoles(world.database, communityId)[0]?.id ?? ''

beforeEach(() => {
  ;({call, printed, world} = openTestWorld())
})

it('makes a member a group rep after both sides agree, and shows them on the group’s page', async () => {
  const status = `communityActiveMembers/${communityId}/${member}/ambassadorStatus`
  const shownRep = `communityProfiles/${communityId}/ambassadorUserIds/${member}`
  await change(leader, {ambassadorStatus: 'pending', memberUserId: member})
  expect([read(status), read(shownRep)]).toEqual(['pending', null])
  await change(member, {ambassadorStatus: 'active'})
  expect([read(status), read(shownRep)]).toEqual(['active', true])
  // Group reps who also lead the group stay on its page.
  await change(leader, {addedRoleIds: [adminRoleId()], memberUserId: member})
  await change(member, {ambassadorStatus: null})
  expect([read(status), read(shownRep)]).toEqual([null, true])
})

it.each([
  ['a group rep without a nomination', member, {ambassadorStatus: 'active'}, 'permission-denied'],
  [
    'a leader who accepts for the nominee',
    leader,
    {ambassadorStatus: 'active', memberUserId: nominee},
  ],
  ['a title set by the member', member, {title: 'Chair'}],
  ['a role added by the member', member, {addedRoleIds: ['sample-captains']}],
  ['a long title', leader, {memberUserId: member, title: 'x'.repeat(41)}, 'invalid-argument'],
  ['a title of a non-member', leader, {memberUserId: visitor, title: 'x'}, 'not-found'],
])('rejects %s', async (_, userId, data, code = 'permission-denied') => {
  await expect(change(userId, data)).rejects.toMatchObject({code})
})

it('changes nothing if it would remove the last admin', async () => {
  const removedRoleIds = ['sample-captains', adminRoleId()]
  await change(leader, {memberUserId: otherLeader, removedRoleIds})
  await expect(
    change(leader, {addedRoleIds: ['sample-captains'], removedRoleIds, title: 'Gone'}),
  ).rejects.toMatchObject({code: 'failed-precondition'})
  expect(read(`communityMembers/${communityId}/${leader}/title`)).toBeNull()
  expect(read(`communityRoleMembers/${communityId}/sample-captains/${leader}`)).toBeNull()
})

it('stops banned users from joining again', async () => {
  await expect(
    call(member, 'members-banMember', {communityId, memberId: nominee}),
  ).rejects.toMatchObject({code: 'permission-denied'})
  await call(leader, 'members-banMember', {communityId, memberId: member})
  expect(read(`communityMembers/${communityId}/${member}`)).toBeNull()
  for (const name of ['members-joinCommunity', 'members-requestToJoin']) {
    await expect(call(member, name, {communityId})).rejects.toMatchObject({
      code: 'permission-denied',
    })
  }
})

const setQuestions = (newMemberSettings: object) =>
  world.database.write({[`communityProfiles/${communityId}/newMemberSettings`]: newMemberSettings})

it('keeps private answers that a request omits', async () => {
  setQuestions({
    birthDate: true,
    customQuestions: {shirt: 'T', shoes: 'S'},
    gender: true,
    ghin: true,
  })
  const save = (responses: object) =>
    call(member, 'members-savePrivateInfo', {communityId, responses})
  await save({customResponses: {shoes: '42', shirt: 'M'}, gender: 'male', ghin: '1234567'})
  await save({birthDay: '2', birthMonth: '3', birthYear: '1990', customResponses: {shoes: '43'}})
  await save({gender: ''})
  expect(read(`communityMemberPrivateInfo/${communityId}/${member}`)).toMatchObject({
    birthDate: '1990-03-02',
    customResponses: {shirt: 'M', shoes: '43'},
    ghin: '1234567',
  })
  expect(read(`communityMemberPrivateInfo/${communityId}/${member}/gender`)).toBeNull()
})

it('saves private answers as long as the app’s text fields take them', async () => {
  setQuestions({customQuestions: {reason: 'Why do you want to join?'}})
  const customResponses = {reason: 'I like it. '.repeat(900)}
  await call(member, 'members-savePrivateInfo', {communityId, responses: {customResponses}})
  expect(read(`communityMemberPrivateInfo/${communityId}/${member}`)).toMatchObject({
    customResponses: {reason: customResponses.reason.trim()},
  })
})

it('stores only answers to questions that the group asks', async () => {
  const answers = () => read(`communityMemberPrivateInfo/${communityId}/${member}`)
  const responses = {
    customResponses: {other: '42', shirt: 'M'},
    email: 'me@example.com',
    gender: 'male',
    phoneNumber: '+12025550102',
  }
  const save = () => call(member, 'members-savePrivateInfo', {communityId, responses})
  setQuestions({customQuestions: {shirt: 'Shirt?'}, phoneNumber: false})
  await save()
  expect(answers()).toEqual({customResponses: {shirt: 'M'}, email: 'me@example.com'})
  setQuestions({gender: true, phoneNumber: true})
  await save()
  expect(answers()).toEqual({email: 'me@example.com', gender: 'male', phoneNumber: '+12025550102'})
})

describe('answers to a question that is switched off', () => {
  const settings = `communityProfiles/${communityId}/newMemberSettings`
  const readAnswers = (userId: string) =>
    read(`communityMemberPrivateInfo/${communityId}/${userId}`)
  const contact = {
    emergencyContactName: 'Ann',
    emergencyContactPhoneNumber: '+12025550177',
    emergencyContactRelationship: 'sister',
  }
  const save = (userId: string, responses: object) =>
    call(userId, 'members-savePrivateInfo', {communityId, responses})
  beforeEach(async () => {
    setQuestions({customQuestions: {shirt: 'Shirt?'}, emergencyContact: true, gender: true})
    await save(member, {...contact, customResponses: {shirt: 'M'}, gender: 'male'})
    await save(rep, {...contact, emergencyContactName: 'Bo', gender: 'female'})
    world.database.write({[`${settings}/emergencyContact`]: false})
  })

  it('are hidden from leaders until it is switched on again', async () => {
    expect([readAnswers(member), readAnswers(rep)]).toEqual([
      {customResponses: {shirt: 'M'}, gender: 'male'},
      {gender: 'female'},
    ])
    const hidden = `communityMemberHiddenInfo/${communityId}/${member}`
    const mayRead = (userId: string) => isAllowed(world, 'read', toPath(hidden), personOf(userId))
    expect([mayRead(member), mayRead(leader), mayRead(rep)]).toEqual([true, false, false])

    // The form also sends empty values for fields that it doesn't display.
    await save(member, {emergencyContactName: '', emergencyContactPhoneNumber: '', gender: ''})
    runMigrations(world)
    world.database.write({[`${settings}/emergencyContact`]: true})
    expect([readAnswers(member), readAnswers(rep)]).toEqual([
      {...contact, customResponses: {shirt: 'M'}},
      {...contact, emergencyContactName: 'Bo', gender: 'female'},
    ])
  })

  it('are deleted when the member leaves', async () => {
    await call(member, 'api-remove', {communityId, type: 'communityMember'})
    expect(read(`communityMemberHiddenInfo/${communityId}/${member}`)).toBeNull()
    expect(read(`communityMemberHiddenInfo/${communityId}/${rep}`)).not.toBeNull()
  })

  it('are hidden by a migration if an earlier version still showed them', () => {
    const phoneNumber = '+12025550102'
    world.database.write({
      [`communityMemberPrivateInfo/${communityId}/${member}/phoneNumber`]: phoneNumber,
    })
    runMigrations(world)
    expect(readAnswers(member)).not.toHaveProperty('phoneNumber')
    world.database.write({[`${settings}/phoneNumber`]: true})
    expect(readAnswers(member)).toMatchObject({phoneNumber})
  })
})

it('shows leaders the account’s e-mail address of members who weren’t asked for one', async () => {
  const email = 'kenji@home.example'
  const findEmail = async (reader: string, userId: string) => {
    const query = {communityId, type: 'userProfileDetails', userId}
    return (await call<{email?: string}>(reader, 'api-fetch', query)).email
  }
  world.database.write({
    [`communityMemberPrivateInfo/${communityId}/${member}`]: null,
    [`userSettings/${member}/email`]: email,
    [`userSettings/${visitor}/email`]: 'visitor@example.com',
  })
  expect(await findEmail(leader, member)).toBe(email)
  expect(await findEmail(rep, member)).toBeUndefined()
  expect(await findEmail(leader, visitor)).toBeUndefined()
  await call(visitor, 'members-requestToJoin', {communityId})
  expect(await findEmail(leader, visitor)).toBe('visitor@example.com')

  await call(leader, 'members-exportMemberData', {communityId, locale: 'en'})
  expect(printed.at(-1)).toContain(`,${email},`)
})

it('deletes private answers of users who are neither members nor waiting for approval', async () => {
  const answers = `communityMemberPrivateInfo/${communityId}/${visitor}`
  const apply = async () => {
    await call(visitor, 'members-savePrivateInfo', {
      communityId,
      responses: {email: 'me@example.com'},
    })
    await call(visitor, 'members-requestToJoin', {communityId})
    expect(read(answers)).not.toBeNull()
  }
  await apply()
  world.database.write({[`userSettings/${visitor}/prospectiveCommunities/${communityId}`]: null})
  expect(read(answers)).toBeNull()
  await apply()
  await call(rep, 'members-approveCommunityProspect', {communityId, prospectUserId: visitor})
  expect(read(answers)).not.toBeNull()
  await call(visitor, 'api-remove', {communityId, type: 'communityMember'})
  expect(read(answers)).toBeNull()
})

it('notifies a member who becomes the leader after the last admin leaves', async () => {
  const group = await call<{communityId: string}>(visitor, 'community-createCommunity', {
    name: 'Kites',
  })
  const readNotificationLink = (userId: string) =>
    read(`inbox/notifications/${userId}/successor_${group.communityId}/deepLink`)
  const leave = (userId: string) =>
    call(userId, 'api-remove', {communityId: group.communityId, type: 'communityMember'})
  joinGroup(world.database, group.communityId, member)
  joinGroup(world.database, group.communityId, nominee, {joinedAt: Date.now() + 1})
  await leave(visitor)
  expect(read(`communityMembers/${group.communityId}/${member}/isLead`)).toBe(true)
  expect(readNotificationLink(member)).toBe(`/groupSettings/${group.communityId}/admin`)
  await leave(nominee)
  expect(readNotificationLink(nominee)).toBeNull()
})

it('chooses a new leader among paying members first', async () => {
  const {communityId: group} = await call<{communityId: string}>(
    visitor,
    'community-createCommunity',
    {name: 'Boats'},
  )
  joinGroup(world.database, group, member)
  joinGroup(world.database, group, nominee, {joinedAt: Date.now() + 1})
  world.database.write({
    [`communityProfiles/${group}/membershipType`]: 'required',
    [`stripe/subscriptions/membershipStatus/${group}/${member}`]: {status: 'trial_expired'},
  })
  await call(visitor, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(read(`communityMembers/${group}/${nominee}/isLead`)).toBe(true)
})

it('lets group reps approve join requests, but not other members', async () => {
  await call(visitor, 'members-requestToJoin', {communityId})
  const approve = (userId: string) =>
    call(userId, 'members-approveCommunityProspect', {communityId, prospectUserId: visitor})
  await expect(approve(member)).rejects.toMatchObject({code: 'permission-denied'})
  await approve(rep)
  expect(read(`communityMembers/${communityId}/${visitor}`)).not.toBeNull()
})

it('returns whether the caller can message a user', async () => {
  const canMessage = async (from: string, to: string, groupId = communityId) => {
    const details = await call<{canSendMessage: boolean}>(from, 'api-fetch', {
      communityId: groupId,
      type: 'userProfileDetails',
      userId: to,
    })
    return details.canSendMessage
  }
  expect(await canMessage(member, member)).toBe(false)
  expect(await canMessage(visitor, nominee)).toBe(false)
  expect(await canMessage(visitor, rep)).toBe(true)
  expect(await canMessage(leader, member)).toBe(true)
  expect(await canMessage(leader, member, '')).toBe(true)
  await call(member, 'api-create', {type: 'userBlock', userId: leader})
  expect([await canMessage(leader, member), await canMessage(member, leader)]).toEqual([
    false,
    false,
  ])
  await call(member, 'api-remove', {type: 'userBlock', userId: leader})
  expect(await canMessage(leader, member)).toBe(true)
  // Users who review a join request can message its sender.
  expect(await canMessage(rep, visitor)).toBe(false)
  await call(visitor, 'members-requestToJoin', {communityId})
  expect([await canMessage(rep, visitor), await canMessage(member, visitor)]).toEqual([true, false])
})

it('starts a chat only with users whom the caller can message', async () => {
  const start = (from: string, ...userIds: string[]) =>
    call<{threadId: string}>(from, 'chat-createNewChat', {userIds})
  const refusal = {code: 'permission-denied'}
  await expect(start(visitor, nominee)).rejects.toMatchObject(refusal)
  await start(visitor, rep)
  const {threadId} = await start(leader, member, nominee)
  const add = (userId: string) =>
    call(member, 'chat-updateChat', {addedUserIds: [userId], threadId})
  await expect(add(visitor)).rejects.toMatchObject(refusal)
  await call(rep, 'api-create', {type: 'userBlock', userId: member})
  await expect(add(rep)).rejects.toMatchObject(refusal)
  await add(otherLeader)
  expect(read(`chatMembers/${threadId}/members/${otherLeader}`)).not.toBeNull()
})

it('creates one role from repeated requests, with the latest values', async () => {
  const role = {communityId, name: 'Pacers', requestId: 'r1', type: 'role'}
  const roleId = await call(leader, 'api-create', role)
  expect(await call(leader, 'api-create', role)).toBe(roleId)
  const changed = {...role, name: 'Hares', userIds: [member]}
  expect(await call(leader, 'api-create', changed)).toBe(roleId)
  expect(read(`communityRoles/${communityId}/${roleId}/name`)).toBe('Hares')
  expect(read(`communityRoleMembers/${communityId}/${roleId}`)).toEqual({[member]: true})
})

it('keeps a role’s holders when only its name changes', async () => {
  const holders = `communityRoleMembers/${communityId}/sample-captains`
  const before = read(holders)
  await call(leader, 'api-update', {name: 'Pacers', roleId: 'sample-captains', type: 'role'})
  expect(read(holders)).toEqual(before)
})
