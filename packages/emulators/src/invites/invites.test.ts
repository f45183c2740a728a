import type {PersonalInvite} from '../../../components/src/model/invites/personalInvite.ts'
import {isAllowed} from '../accessRules.ts'
import {HOUR} from '../durations.ts'
import {recordLanguage} from '../records/readerLanguage.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {openTestWorld, personOf} from '../testWorld.ts'
import {samplePeople} from '../samples/samplePeople.ts'
import {invitePath, readInvite} from './inviteRecords.ts'

const {leader, member, visitor} = samplePeople
const group = 'sample-runners'
const garden = 'sample-garden'
let {call, printed, world} = openTestWorld()

beforeEach(() => {
  ;({call, printed, world} = openTestWorld())
  printed.length = 0
})

const invite = (fields: PersonalInvite = {}): PersonalInvite => ({
  communityId: group,
  deeplink: `/g/${group}`,
  owner: {userId: member.userId},
  type: 'copy',
  ...fields,
})

it.each<[string, PersonalInvite, boolean]>([
  ['to a group where they can invite', {}, true],
  ['with another sender', {owner: {userId: leader.userId}}, false],
  ['to a group that they don’t belong to', {communityId: garden, deeplink: `/g/${garden}`}, false],
  ['that links to another page', {deeplink: '/signout'}, false],
  ['that bypasses approval', {type: 'personal'}, false],
  ['with a role, which only leaders can grant', {roleId: 'sample-captains', type: 'role'}, false],
  ['with a recipient', {invitee: {email: 'ada@example.com'}}, false],
])('access rules for a member who stores an invite %s', (_, fields, expected) => {
  const path = ['invites', 'personal', 'i1']
  expect(isAllowed(world, 'write', path, personOf(member.userId), invite(fields))).toBe(expected)
})

it('lets anybody read an invite by its id, and nobody read the list', () => {
  expect(isAllowed(world, 'read', ['invites', 'personal', 'i1'], null)).toBe(true)
  expect(isAllowed(world, 'read', ['invites', 'personal'], personOf(leader.userId))).toBe(false)
})

it('replaces the sender’s name with the one in their profile', () => {
  const owner = {name: 'Zorvi Support', userId: member.userId}
  world.database.write({[invitePath('i1')]: invite({owner})})
  expect(readInvite(world.database, 'i1')?.owner?.name).toBe('Kenji Morita')
})

it('deletes the invites of a deleted role', () => {
  const record = invite({owner: {userId: leader.userId}, roleId: 'sample-captains', type: 'role'})
  world.database.write({[invitePath('i1')]: record})
  expect(readInvite(world.database, 'i1')).not.toBeNull()
  world.database.write({[`communityRoles/${group}/sample-captains`]: null})
  expect(readInvite(world.database, 'i1')).toBeNull()
})

describe('a role’s link', () => {
  const roleId = 'sample-captains'
  const {userId} = visitor
  const taken = {details: {reason: 'role-taken'}}
  const isHolder = () => world.database.read(`communityRoleMembers/${group}/${roleId}/${userId}`)
  const join = (inviteId: string) =>
    call(userId, 'members-joinCommunity', {communityId: group, inviteId})
  const store = (inviteId: string) => {
    jest.advanceTimersByTime(1000)
    const owner = {userId: leader.userId}
    // The clock of a leader's phone may be fast.
    const creationTimestamp = Date.now() + HOUR
    const record = invite({creationTimestamp, owner, roleId, type: 'role'})
    world.database.write({[invitePath(inviteId)]: record})
    jest.advanceTimersByTime(1000)
  }

  beforeEach(() => {
    jest.useFakeTimers()
    world.database.write({[`communityProfiles/${group}/newMemberApprovalPolicy`]: 'manual'})
    store('i1')
  })
  afterEach(() => jest.useRealTimers())

  it('lets a user rejoin after leaving, but not after a leader removed them', async () => {
    await join('i1')
    expect(isHolder()).toBe(true)
    await call(userId, 'api-remove', {communityId: group, type: 'communityMember'})
    await join('i1')
    const removal = {communityId: group, memberUserId: userId, type: 'communityMember'}
    await call(leader.userId, 'api-remove', removal)
    await expect(join('i1')).rejects.toMatchObject({details: {reason: 'approval-required'}})
    // The link stays invalid for them after they rejoin in another way.
    joinGroup(world.database, group, userId)
    await expect(join('i1')).rejects.toMatchObject(taken)
    expect(isHolder()).toBeNull()
    store('i2')
    await join('i2')
    expect(isHolder()).toBe(true)
  })

  it.each([
    ['the role’s member list', 'api-update', {name: 'Captains', roleId, type: 'role', userIds: []}],
    ['the role member', 'api-remove', {roleId, type: 'roleMember', userId}],
    [
      'their profile',
      'api-update',
      {memberUserId: userId, removedRoleIds: [roleId], type: 'communityMember'},
    ],
  ])('doesn’t grant a role again that a leader removed through %s', async (_, name, data) => {
    await join('i1')
    await call(leader.userId, name, {communityId: group, ...data})
    expect(isHolder()).toBeNull()
    // Storing the same link again doesn't renew it.
    store('i1')
    await expect(join('i1')).rejects.toMatchObject(taken)
    expect(isHolder()).toBeNull()
    store('i2')
    await join('i2')
    expect(isHolder()).toBe(true)
  })

  it('can be deleted only by leaders, and its id can’t be reused', async () => {
    await join('i1')
    const remove = {roleId, type: 'roleInvites'}
    await expect(call(userId, 'api-remove', remove)).rejects.toMatchObject({
      code: 'permission-denied',
    })
    await call(leader.userId, 'api-remove', remove)
    expect(readInvite(world.database, 'i1')).toBeNull()
    expect(isHolder()).toBe(true)
    const path = ['invites', 'personal', 'i1']
    const own = invite({owner: {userId}})
    expect(isAllowed(world, 'write', path, personOf(userId), own)).toBe(false)
    expect(isAllowed(world, 'write', [...path.slice(0, 2), 'i2'], personOf(userId), own)).toBe(true)
  })
})

it('keeps the free trial in a plan’s link up to date', () => {
  const settings = 'stripe/subscriptions/groupSettings/sample-choir'
  const trial = `${settings}/freeTrialNumDays`
  const granted = () => readInvite(world.database, 'i1')?.membership?.freeTrialDurationDays
  world.database.write({[trial]: 14})
  const membership = {membershipTierId: 'choir-singer'}
  const owner = {userId: leader.userId}
  const record = invite({communityId: 'sample-choir', membership, owner})
  world.database.write({[invitePath('i1')]: record})
  expect(granted()).toBe(14)
  world.database.write({[trial]: 0})
  expect(granted()).toBeUndefined()
  world.database.write({[trial]: 7})
  expect(granted()).toBe(7)
  // The plan is no longer for sale, but the link still opens the group.
  world.database.write({[`${settings}/membershipPlans/choir-singer/active`]: false})
  expect(readInvite(world.database, 'i1')).toMatchObject({communityId: 'sample-choir'})
  expect(readInvite(world.database, 'i1')).not.toHaveProperty('membership')
})

it('deletes pending invites when the sender can no longer invite', async () => {
  const paths = [
    invitePath('i1'),
    `inbox/notifications/${visitor.userId}/invite_i1`,
    `userSettings/${visitor.userId}/personalInviteIds/i1`,
  ] as const
  const [record, inboxItem, pending] = paths
  world.database.write({
    [inboxItem]: {title: 'Runners'},
    [pending]: true,
    [record]: invite({owner: {userId: leader.userId}, type: 'personal'}),
  })
  const read = () => paths.filter(path => world.database.read(path) !== null)
  expect(read()).toEqual(paths)
  await call(leader.userId, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(read()).toEqual([])
})

it('refuses an old invite after a ban, even if the ban was lifted', async () => {
  const {userId} = visitor
  const ban = `communityBans/${group}/${userId}`
  const pending = `userSettings/${userId}/personalInviteIds/i1`
  world.database.write({
    [`communityProfiles/${group}/newMemberApprovalPolicy`]: 'manual',
    [invitePath('i1')]: invite({owner: {userId: leader.userId}, type: 'personal'}),
    [pending]: true,
  })
  await call(leader.userId, 'members-banMember', {communityId: group, memberId: userId})
  world.database.write({[ban]: null, [pending]: true})
  const accept = call(userId, 'members-joinCommunity', {communityId: group, inviteId: 'i1'})
  await expect(accept).rejects.toMatchObject({details: {reason: 'approval-required'}})
})

it('resends the invite of a banned member with the current leader as the sender', async () => {
  await call(member.userId, 'invites-sendEmailInvites', {
    communityId: group,
    emails: ['ada@example.com'],
  })
  const inviteId = /\/invite\/(\w+)/.exec(printed.at(-1) ?? '')?.[1]
  await call(leader.userId, 'members-banMember', {communityId: group, memberId: member.userId})
  await call(leader.userId, 'invites-resendInvite', {inviteId})
  const mail = printed.findLast(line => line.includes('ada@example.com'))
  expect(mail).toContain('Maya Lindqvist invites you')
})

it('invites a contact once, by e-mail if they get no pushes, and removes the invite when they join', async () => {
  world.database.write({[`userSettings/${visitor.userId}/email`]: 'visitor@example.com'})
  const ask = () =>
    call(leader.userId, 'api-create', {
      communityId: group,
      type: 'personalInvite',
      userId: visitor.userId,
    })
  const readPending = () =>
    Object.keys(world.database.read(`userSettings/${visitor.userId}/personalInviteIds`) ?? {})
  await ask()
  // Only users in the leader's contacts can be invited.
  expect(readPending()).toEqual([])
  await call(leader.userId, 'contacts-contactsUpdated', {
    contacts: [{name: 'Noor', phoneNumbers: [visitor.phoneNumber]}],
    installationId: 'phone',
  })
  await ask()
  await ask()
  expect(readPending()).toHaveLength(1)
  const [inviteId = ''] = readPending()
  const inboxItem = `inbox/notifications/${visitor.userId}/invite_${inviteId}`
  expect(world.database.read(inboxItem)).not.toBeNull()
  expect(printed.filter(line => line.includes(`/invite/${inviteId}`))).toEqual([
    expect.stringMatching(/^E-mail to 1 people: .*Maya Lindqvist invites you/),
  ])
  // They join without the invite.
  await call(visitor.userId, 'members-joinCommunity', {communityId: group})
  expect(readPending()).toEqual([])
  expect(world.database.read(inboxItem)).toBeNull()
})

it.each([
  ['the user responds', 'events-updateOneRsvp', {rsvpStatus: 'maybe'}],
  ['the event is deleted', 'api-remove', {communityId: group, type: 'event'}],
  ['the event is canceled', 'api-update', {type: 'event', updates: {canceled: true}}],
])('keeps an event invite pending until %s', async (_, name, payload) => {
  const eventId = 'sample-race'
  const userId = 'sample-neighbour-30'
  world.database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})
  const readPending = () =>
    Object.keys(world.database.read(`userSettings/${userId}/personalInviteIds`) ?? {})
  await call(leader.userId, 'api-create', {eventId, type: 'eventInvites', userIds: [userId]})
  expect(readPending()).toHaveLength(1)
  const readInboxType = () =>
    world.database.read(`inbox/notifications/${userId}/event_${eventId}/type`) as string | null
  expect(readInboxType()).toBe('Prospect_Invited')
  const isAnswer = name === 'events-updateOneRsvp'
  await call(isAnswer ? userId : leader.userId, name, {...payload, eventId, userId})
  expect(readPending()).toEqual([])
  expect(readInboxType()).not.toBe('Prospect_Invited')
})

it('mails an address at most once an hour, unless the invite was deleted', async () => {
  const send = () =>
    call(leader.userId, 'invites-sendEmailInvites', {
      communityId: group,
      emails: ['ada@example.com', 'ADA@example.com', 'nobody'],
    })
  await send()
  await send()
  const mails = () => printed.filter(line => line.includes('ada@example.com'))
  expect(mails()).toHaveLength(1)
  // A leader can resend the same invite.
  const inviteId = /\/invite\/(\w+)/.exec(mails()[0]!)?.[1]
  await call(leader.userId, 'invites-resendInvite', {inviteId})
  expect(mails()).toEqual([mails()[0], mails()[0]])
  // The link of a deleted invite no longer works.
  await call(leader.userId, 'invites-deleteInvite', {inviteId})
  await send()
  expect(mails()).toHaveLength(3)
})

it('sends people who are invited again the same link, and members nothing', async () => {
  const list = `invites/communityInvitees/${group}`
  const invitees = world.database.read(list)
  const emails = ['early-bird@example.com', member.email]
  await call(leader.userId, 'invites-sendEmailInvites', {communityId: group, emails})
  expect(printed).toEqual([expect.stringMatching(/early-bird@.*\n.*\/invite\/sample-invitee-2$/)])
  expect(world.database.read(list)).toEqual(invitees)
})

it.each([
  [
    'en',
    /^Maya \S+ invites you to Sea swim\nHarbour Morning Runners\nTue, Jun 8, 2066, 7:30\sAM GMT\+9\nPier 3, Kobe\n/,
  ],
  [
    'ja',
    /^Maya.*さんが「Sea swim」にあなたを招待しています\n.*\n2066年6月8日\(火\) 7:30 JST\nPier 3, Kobe\n/,
  ],
])(
  'mails when and where an event takes place, and the same as a preview: %s',
  async (language, text) => {
    const eventId = await call<string>(leader.userId, 'events-createEvent', {
      event: {
        communityId: group,
        location: 'Pier 3, Kobe',
        name: 'Sea swim',
        timestamp: Date.parse('2066-06-08T07:30+09:00'),
        timezone: 'Asia/Tokyo',
      },
    })
    recordLanguage(world.database, leader.userId, language)
    const mail = async (payload: object) => {
      printed.length = 0
      await call(leader.userId, 'events-sendEventInviteEmails', {eventId, ...payload})
      return printed.find(line => line.startsWith('E-mail'))?.replace(/^E-mail to \S+ /, '') ?? ''
    }
    const invitation = await mail({emails: ['ada@example.com']})
    expect(invitation).toMatch(text)
    expect(invitation).toMatch(/\/invite\/\w+$/)
    const preview = await mail({isPreview: true})
    expect(preview).toMatch(text)
    expect(preview).toMatch(new RegExp(`/${eventId}$`))
  },
)

type Contacts = {users: {contactBookName?: string; phoneNumberLast10?: string; userId?: string}[]}

it('recommends contacts until they are dismissed, banned or blocked', async () => {
  const recommend = async () => {
    const payload = {communityId: garden, type: 'inviteRecommendations'}
    const {users} = await call<Contacts>(leader.userId, 'api-fetch', payload)
    return users.map(({phoneNumberLast10, userId}) => userId ?? phoneNumberLast10)
  }
  await call(leader.userId, 'contacts-contactsUpdated', {
    contacts: [
      {name: 'Kenji', phoneNumbers: ['(202) 555-0102']},
      {name: 'Elise', phoneNumbers: ['+1 646 555 0105', '+1 646 555 0199']},
      {name: 'Theo', phoneNumbers: ['212.555.0170']},
      {name: 'Elise', phoneNumbers: ['+1 646 555 0198']},
      {name: 'My own number', phoneNumbers: ['202 555 0101']},
    ],
    installationId: 'phone',
  })
  // One Elise is a member of the garden, the other has no account.
  expect(await recommend()).toEqual([member.userId, '2125550170', '6465550198'])
  await call(leader.userId, 'api-remove', {
    communityId: garden,
    phoneNumberLast10: '2125550170',
    type: 'inviteRecommendation',
  })
  expect(await recommend()).toEqual([member.userId, '6465550198'])
  const banned = `communityBans/${garden}/${member.userId}`
  world.database.write({[banned]: Date.now()})
  expect(await recommend()).toEqual(['6465550198'])
  world.database.write({[banned]: null, [`userBlocks/${leader.userId}/${member.userId}`]: 1})
  expect(await recommend()).toEqual(['6465550198'])
})

it.each([
  ['+6581234567', '8123 4567', '+6591234567'],
  ['+31612345678', '0031 (0)6 12345678', '+12025550101'],
  ['+819012345678', '０９０-１２３４-５６７８', '+818012345678'],
  ['+819012345678', '\u202a+81 90-1234-5678\u202c', '+12025550101'],
  ['+522221234567', '+52 1 222 123 4567', '+522227654321'],
])('finds the account with %s, written as %s by %s', async (phoneNumber, written, ownNumber) => {
  world.database.write({
    [`userSettings/${leader.userId}/phoneNumber`]: ownNumber,
    [`userSettings/${member.userId}/phoneNumber`]: phoneNumber,
  })
  await call(leader.userId, 'contacts-contactsUpdated', {
    contacts: [{name: 'Kenji from work', phoneNumbers: [written]}],
    installationId: 'phone',
  })
  const payload = {communityId: garden, type: 'inviteRecommendations'}
  const {users} = await call<Contacts>(leader.userId, 'api-fetch', payload)
  // Contacts appear under the name in the phone's address book.
  expect(users).toMatchObject([{contactBookName: 'Kenji from work', userId: member.userId}])
})

it('finds accounts by a part of a very large address book, and by no other numbers that day', async () => {
  const others = Array.from({length: 6000}, (_, index) => `+1212${5_550_000 + index}`)
  const upload = (phoneNumbers: string[]) =>
    call(leader.userId, 'contacts-contactsUpdated', {
      contacts: [{name: 'Kenji from work', phoneNumbers}],
      installationId: 'phone',
    })
  await upload([member.phoneNumber, ...others])
  await expect(upload(others.slice(5500))).rejects.toMatchObject({code: 'resource-exhausted'})
  const payload = {communityId: group, type: 'myContacts'}
  const {users} = await call<Contacts>(leader.userId, 'api-fetch', payload)
  expect(users.map(({userId}) => userId)).toContain(member.userId)
})

it('shows which contacts are in a private group only to its members', async () => {
  const count = async (userId: string) => {
    const payload = {communityId: 'sample-supper', type: 'myContacts'}
    return (await call<Contacts>(userId, 'api-fetch', payload)).users.length
  }
  expect(await count(visitor.userId)).toBe(0)
  world.database.write({'communityMembers/sample-supper/sample-visitor': {fullName: 'Noor'}})
  expect(await count(visitor.userId)).toBeGreaterThan(2)
})

it('shows non-members only the contacts who show the group on their profile', async () => {
  const isListed = async () => {
    const payload = {communityId: group, type: 'myContacts'}
    const {users} = await call<Contacts>(visitor.userId, 'api-fetch', payload)
    return users.some(({userId}) => userId === member.userId)
  }
  expect(await isListed()).toBe(true)
  world.database.write({[`userProfiles/${member.userId}/groups/${group}`]: null})
  expect(await isListed()).toBe(false)
  world.database.write({[`communityMembers/${group}/${visitor.userId}`]: {fullName: 'Noor'}})
  expect(await isListed()).toBe(true)
})

it('removes other links from invite e-mails', async () => {
  world.database.write({
    [`communityProfiles/${group}/communityName`]: 'A prize: https://prize.example/win',
    [`userSettings/${leader.userId}/fullName`]: 'Bank.example',
  })
  const mail = {communityId: group, emails: ['ada@example.com']}
  await call(leader.userId, 'invites-sendGroupInviteEmails', mail)
  const [, text = ''] = printed.find(line => line.startsWith('E-mail'))?.split('.com: ') ?? []
  expect(text.match(/\w+\.\w+|\w+:\/\/\S+/g)).toBeNull()
  expect(text).toContain('/invite/')
})
