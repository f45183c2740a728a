import {isAllowed} from '../accessRules.ts'
import {toPath} from '../database/Database.ts'
import {DAY, HOUR} from '../durations.ts'
import {openTestWorld, personOf} from '../testWorld.ts'
import {leaveGroup} from './groupMembers.ts'

const choir = 'sample-choir'
const [leader, payer, visitor] = ['sample-leader', 'sample-supporter', 'sample-visitor']
const statusPath = `stripe/subscriptions/membershipStatus/${choir}/${payer}/status`

let test: ReturnType<typeof openTestWorld>
beforeEach(() => {
  test = openTestWorld()
  test.world.database.write({
    'benefits/scores': {communityId: choir, discount: {code: 'LA'}, name: 'Scores', type: 'all'},
    'events/v2/concert': {
      communityId: choir,
      eventId: 'concert',
      ownerId: leader,
      timestamp: Date.now() + DAY,
      timestampEnd: Date.now() + DAY + HOUR,
    },
  })
})

const communityId = choir
const mayRead = (path: string, userId = payer) =>
  isAllowed(test.world, 'read', toPath(path), personOf(userId))
const register = (userId: string) =>
  test.call<{error?: string} | null>(userId, 'events-updateOneRsvp', {
    eventId: 'concert',
    rsvpStatus: 'yes',
    userId,
  })

it('locks a member out of the group while their trial has expired, until they pay', async () => {
  const {call, world} = test
  const readGroupAccess = async () => {
    const {benefits, isUnpaid} = await call<{benefits: object[]; isUnpaid: boolean}>(
      payer,
      'api-fetch',
      {communityId, type: 'communityState'},
    )
    const records = ['communities', 'messages', 'communityMembers']
    return {
      benefits: benefits.length,
      isUnpaid,
      records: records.map(list => mayRead(`${list}/${choir}`)),
    }
  }
  const singer = 'sample-neighbour-05'
  world.database.write({
    [`communityRoles/${choir}/bass`]: {communityId: choir, id: 'bass', name: 'Bass', order: 9},
    [`communityRoleMembers/${choir}/bass/${payer}`]: true,
    'events/v2/rehearsal': {communityId: choir, ownerId: leader, roleIds: {bass: true}},
  })
  /** Leaders can message everybody; members can message members. */
  const canMessage = async (userId: string) =>
    (
      await call<{canSendMessage: boolean}>(payer, 'api-fetch', {
        type: 'userProfileDetails',
        userId,
      })
    ).canSendMessage
  const readAccess = async () => [
    mayRead('events/v2/rehearsal'),
    await canMessage(singer),
    await canMessage(leader),
  ]
  const topics = () =>
    test.call(payer, 'threads-fetchTopicsForCommunity', {communityId, types: []}).then(
      () => 'listed',
      () => 'refused',
    )
  test.world.database.write({[statusPath]: 'trial_expired'})
  expect(await readGroupAccess()).toEqual({
    benefits: 0,
    isUnpaid: true,
    records: [false, false, false],
  })
  expect([await topics(), await register(payer)]).toEqual([
    'refused',
    expect.objectContaining({error: 'membership-required'}),
  ])
  expect(await readAccess()).toEqual([false, false, true])
  const invitation = {communityId, emails: ['friend@example.com']}
  await expect(test.call(payer, 'invites-sendEmailInvites', invitation)).rejects.toThrow('invite')
  // Unpaid members can still read their own record, and pay.
  expect(mayRead(`communityMembers/${choir}/${payer}`)).toBe(true)

  test.world.database.write({[statusPath]: 'active'})
  expect(await readGroupAccess()).toEqual({
    benefits: 1,
    isUnpaid: false,
    records: [true, true, false],
  })
  expect([await topics(), (await register(payer))?.error]).toEqual(['listed', undefined])
  expect(await readAccess()).toEqual([true, true, true])
})

it('limits unpaid members to public data and their own records', () => {
  const {database} = test.world
  leaveGroup(database, 'sample-tea', payer)
  database.write({[statusPath]: 'trial_expired', 'userSettings/stranger/fullName': 'Sam'})
  const isOpenTo = (userId: string, path: string[]) =>
    isAllowed(test.world, 'read', path, personOf(userId))
  /** Lists the paths that the unpaid member can read, and a stranger can't. */
  const listExtraPaths = (path: string[]): string[] => {
    if (isOpenTo(payer, path)) return isOpenTo('stranger', path) ? [] : [path.join('/')]
    const childKeys = Object.keys(Object(database.get(path)))
    // Some lists have no entry for the group yet.
    const keys = path.length < 4 && childKeys.length > 0 ? new Set([...childKeys, choir]) : []
    return [...keys].flatMap(key => listExtraPaths([...path, key]))
  }
  // Unpaid members need the questions to read their own answers.
  const questions = `memberFieldSpecs/${choir}`
  expect(listExtraPaths([]).filter(path => !path.includes(payer))).toEqual([questions])
})

it('hides messages in notifications of unpaid members, and stops them from approving requests', async () => {
  const {call, world} = test
  const {threadId} = await call<{threadId: string}>(leader, 'threads-createTopic', {
    communityId,
    title: 'Scores',
    userIds: [payer],
  })
  const pushed: string[] = []
  world.sendPush = (token, {data}) => {
    pushed.push(`${token} ${JSON.stringify(data)}`)
    return 'sent'
  }
  world.database.write({
    [`communityMembers/${choir}/${payer}/ambassadorStatus`]: 'active',
    [`userDevices/${payer}/phone`]: {notificationToken: 'payer-phone'},
  })
  const isPushed = async (content: string) => {
    const message = {content, ownerId: leader}
    await call(leader, 'threads-sendNewMessage', {message, messageId: content, threadId})
    return pushed.some(push => push.includes(content))
  }
  const checkAccess = async (content: string) => [
    await isPushed(content),
    mayRead(`communityProspects/${choir}`),
  ]
  expect(await checkAccess('first')).toEqual([true, true])
  world.database.write({[statusPath]: 'trial_expired'})
  expect(await checkAccess('second')).toEqual([false, false])
  world.database.write({
    [`communityProfiles/${choir}/newMemberApprovalPolicy`]: 'manual',
    'invites/personal/i1': {communityId, owner: {userId: payer}, type: 'personal'},
    [`userSettings/${visitor}/personalInviteIds/i1`]: true,
  })
  const accept = () => call(visitor, 'members-joinCommunity', {communityId, inviteId: 'i1'})
  await expect(accept()).rejects.toThrow('approves')
  // Unpaid members can still read their own answers.
  expect(mayRead(`memberFieldResponses/${choir}/${payer}`)).toBe(true)
  world.database.write({[statusPath]: 'active'})
  await accept()
  expect(mayRead(`communityMembers/${choir}/${visitor}`, visitor)).toBe(true)
})

it('rejects a waiver id that another group uses, because devices store signatures by id', () => {
  const {world} = test
  world.database.write({[`eSignDocuments/byCommunity/${choir}/w1`]: {body: 'A', version: 1}})
  const mayWrite = (id: string) => {
    const path = `eSignDocuments/byCommunity/sample-runners/${id}/body`
    return isAllowed(world, 'write', toPath(path), personOf(leader), 'B')
  }
  expect([mayWrite('w1'), mayWrite('w2')]).toEqual([false, true])
})

it('requires new members to sign the waiver, but not earlier ones', async () => {
  const waiver = {
    body: 'At my own risk',
    documentId: 'w1',
    timestampCreated: Date.now() - 1,
    version: 1,
  }
  test.world.database.write({[`eSignDocuments/byCommunity/${choir}/w1`]: waiver})
  await test.call(visitor, 'members-joinCommunity', {communityId})
  expect([visitor, payer].map(userId => mayRead(`messages/${choir}`, userId))).toEqual([
    false,
    true,
  ])
  expect((await register(visitor))?.error).toBe('waiver-required')
  expect((await register(payer))?.error).toBe('waiver-required')
  // A signature counts for one group only, even if another group has a waiver with the same id and text.
  const otherGroup = 'sample-runners'
  test.world.database.write({
    [`eSignDocuments/byCommunity/${otherGroup}/w1`]: {...waiver, version: 9},
  })
  await test.call(visitor, 'waivers-saveESignature', {communityId: otherGroup, documentId: 'w1'})
  expect(mayRead(`messages/${choir}`, visitor)).toBe(false)
  await test.call(visitor, 'waivers-saveESignature', {communityId, documentId: 'w1'})
  expect(mayRead(`messages/${choir}`, visitor)).toBe(true)
  expect((await register(visitor))?.error).toBeUndefined()
})
