import {isAllowed} from '../accessRules.ts'
import {toPath} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {notifyOfOpenCollabRequests} from '../events/notifyOfEvent.ts'
import {saveEvent} from '../events/saveEvent.ts'
import {runMigrations} from '../migrations.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {openTestWorld, personOf} from '../testWorld.ts'

const group = 'sample-runners'
const [leader, member, visitor] = ['sample-leader', 'sample-member', 'sample-visitor']

let {call, printed, world} = openTestWorld()
const read = (path: string) => world.database.read(path)
const mayRead = (userId: string, path: string) =>
  isAllowed(world, 'read', toPath(path), personOf(userId))
const succeeds = (attempt: Promise<unknown>) =>
  attempt.then(
    answer => !Object(answer).error,
    () => false,
  )

/** Stores an event of the group that is open to guests. */
const storeEvent = (fields: EventRecord = {}) =>
  saveEvent(world.database, 'event', {
    canRegisterNotGoing: true,
    communityId: group,
    hostUserIds: {[leader]: true},
    name: 'Run',
    requiresCommunitySignUp: false,
    timestamp: Date.now() + HOUR,
    ...fields,
  })
const sendRsvp = (userId: string, rsvpStatus: string, by = userId) =>
  succeeds(call(by, 'events-updateOneRsvp', {eventId: 'event', rsvpStatus, userId}))
const block = (blocker: string, userId: string) =>
  call(blocker, 'api-create', {type: 'userBlock', userId})
const ban = (userId: string) =>
  call(leader, 'members-banMember', {communityId: group, memberId: userId})

beforeEach(() => {
  ;({call, printed, world} = openTestWorld())
  storeEvent()
})

it.each([
  ['invited', [true, true, false, false]],
  ['yes', [true, true, true, true]],
  ['maybe', [true, true, false, false]],
  ['no', [false, false, false, false]],
  ['', [false, false, false, false]],
])(
  'checks access to guest list, chat, album and feedback for a guest who answered “%s”',
  async (going, expected) => {
    world.database.write({
      [`eventAttendance/v2/event/${visitor}`]: {fullName: 'Noor', going, lastUpdatedAt: 1},
    })
    const feedback = {communityId: group, eventId: 'event', feedback: {rating: 5}}
    expect([
      mayRead(visitor, 'eventAttendance/v2/event'),
      mayRead(visitor, 'chatMessages/event'),
      await succeeds(call(visitor, 'api-fetch', {albumId: 'event', type: 'mediaAlbum'})),
      await succeeds(call(visitor, 'feedback-submitFeedback', feedback)),
    ]).toEqual(expected)
  },
)

it.each([
  ['invited', true],
  ['maybe', true],
  ['no', false],
])('a guest who answered “%s” may see a personal event’s album: %p', async (going, expected) => {
  storeEvent({communityId: undefined, ownerId: leader})
  world.database.write({[`eventAttendance/v2/event/${visitor}/going`]: going})
  const query = {albumId: 'event', type: 'mediaAlbum'}
  expect(await succeeds(call(visitor, 'api-fetch', query))).toBe(expected)
})

it('removes all access of a banned member', async () => {
  joinGroup(world.database, group, visitor)
  await sendRsvp(visitor, 'yes')
  expect(mayRead(visitor, 'chatMessages/event')).toBe(true)
  await ban(visitor)
  expect(mayRead(visitor, 'chatMessages/event')).toBe(false)
  expect(await sendRsvp(visitor, 'yes')).toBe(false)
  expect(await sendRsvp(visitor, 'yes', leader)).toBe(false)
  const feedback = {communityId: group, feedback: {rating: 1}}
  expect(await succeeds(call(visitor, 'feedback-submitFeedback', feedback))).toBe(false)
  const cohostedEvent = {collaborators: {[group]: {}}, name: 'Run', timestamp: Date.now() + HOUR}
  expect(await succeeds(call(visitor, 'events-createEvent', {event: cohostedEvent}))).toBe(false)
  const chatWithRep = {userIds: ['sample-neighbour-14']}
  expect(await succeeds(call(visitor, 'chat-createNewChat', chatWithRep))).toBe(false)
  expect(await succeeds(call('sample-neighbour-31', 'chat-createNewChat', chatWithRep))).toBe(true)
  const request = `stripe/subscriptions/membershipPlanRequests/${group}/${visitor}`
  expect(isAllowed(world, 'write', toPath(request), personOf(visitor), 'any-plan')).toBe(false)
})

it.each([
  ['a member', async () => joinGroup(world.database, group, visitor), true],
  ['an invited guest', async () => world.database.write(invitation), true],
  ['an unknown user', async () => undefined, false],
  [
    'a member who has blocked the host',
    async () => {
      joinGroup(world.database, group, visitor)
      await block(visitor, leader)
    },
    false,
  ],
])('checks whether a host may register %s: %p', async (_, prepare, expected) => {
  await prepare()
  expect(await sendRsvp(visitor, 'yes', leader)).toBe(expected)
  const checkIn = {checkedIn: true, eventId: 'event', userId: visitor}
  expect(await succeeds(call(leader, 'events-checkInAttendee', checkIn))).toBe(expected)
})
const invitation = {[`eventAttendance/v2/event/${visitor}`]: {fullName: 'Noor', going: 'invited'}}

it('shows a note to the hosts only, but the answer to their question to all attendees', async () => {
  const write = (message: string) =>
    call(member, 'events-updateOneRsvp', {
      eventId: 'event',
      message,
      rsvpStatus: 'yes',
      userId: member,
    })
  const answerPath = `eventAttendance/v2/event/${member}/message`
  const note = `eventNotes/event/${member}`
  await write('My knee hurts')
  expect([read(answerPath), read(note)]).toEqual([null, 'My knee hurts'])
  expect([leader, member, 'sample-neighbour-02'].map(id => mayRead(id, note))).toEqual([
    true,
    true,
    false,
  ])
  storeEvent({attendeeQuestions: 'What do you bring?'})
  await call(member, 'events-updateRsvpMessage', {eventId: 'event', message: 'Cake'})
  expect([read(answerPath), read(note)]).toEqual(['Cake', 'My knee hurts'])
  await sendRsvp(member, '')
  storeEvent()
  await write('Sorry')
  await sendRsvp(member, '')
  expect(read('eventNotes')).toBeNull()
})

it('hides group events from non-members, with or without an account', async () => {
  for (const userId of ['', visitor]) {
    const page = await call(userId, 'api-fetch', {communityId: group, type: 'groupPage'})
    expect(Object(page).events).not.toContainEqual(expect.objectContaining({id: 'event'}))
  }
  const {events} = Object(await call(member, 'api-fetch', {communityId: group, type: 'groupPage'}))
  expect(events).toContainEqual(expect.objectContaining({id: 'event'}))
})

it('limits how often a non-member can invite groups to co-host events', async () => {
  const isNotifiedOfInvitation = async (name: string) => {
    const event = {collaborators: {[group]: {}}, name, timestamp: Date.now() + HOUR}
    await call(visitor, 'events-createEvent', {event})
    return printed.some(line => line.includes(name))
  }
  expect(await isNotifiedOfInvitation('Picnic')).toBe(true)
  world.rateLimiter.consume('invitations', visitor, 499)
  expect(await isNotifiedOfInvitation('Barbecue')).toBe(false)
})

it('doesn’t notify a leader of invitations to co-host events from somebody whom they have blocked', async () => {
  await call(leader, 'api-create', {type: 'userBlock', userId: visitor})
  const event = {collaborators: {[group]: {}}, name: 'Sale', timestamp: Date.now() + HOUR}
  await call(visitor, 'events-createEvent', {event})
  expect(JSON.stringify(read(`inbox/notifications/${leader}`))).not.toContain('Sale')
})

it('doesn’t fill the inbox of a new leader with a non-member’s invitations to co-host events', async () => {
  const event = {collaborators: {[group]: {}}, name: 'Sale', timestamp: Date.now() + HOUR}
  for (let count = 0; count < 21; count += 1) await call(visitor, 'events-createEvent', {event})
  notifyOfOpenCollabRequests(world, group, member, {isInboxOnly: true})
  const inbox = Object.keys(read(`inbox/notifications/${member}`) ?? {})
  expect(inbox.filter(id => id.startsWith('collab_'))).toHaveLength(20)
})

it.each([
  ['now', () => undefined],
  [
    'by an earlier version',
    (eventId: string) => {
      world.database.write({
        [`eventCollabInvites/${eventId}`]: null,
        [`events/v2/${eventId}/collaborators/${group}`]: {createdBy: visitor, status: 'invited'},
      })
      runMigrations(world)
    },
  ],
])(
  'hides a group that was invited to co-host %s from others until it accepts',
  async (_, store) => {
    const guest = 'sample-supporter'
    const event = {collaborators: {[group]: {}}, name: 'Picnic', timestamp: Date.now() + HOUR}
    const eventId = String(await call(visitor, 'events-createEvent', {event}))
    await call(guest, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: guest})
    store(eventId)
    const namesGroup = (value: unknown) => JSON.stringify(value).includes(group)
    const listReaders = async () => {
      const readers = [visitor, leader, member, guest, ''].map(async userId =>
        namesGroup(await call(userId, 'api-fetch', {eventId, type: 'event'})) ? [userId] : [],
      )
      return (await Promise.all(readers)).flat()
    }
    expect(await listReaders()).toEqual([visitor, leader, member])
    expect(namesGroup(await call(guest, 'api-fetch', {type: 'myEvents'}))).toBe(false)
    expect([
      mayRead(guest, `events/v2/${eventId}`),
      namesGroup(read(`events/v2/${eventId}`)),
    ]).toEqual([true, false])
    expect(mayRead(guest, `eventCollabInvites/${eventId}`)).toBe(false)
    await call(leader, 'events-collabAcceptInvite', {communityId: group, eventId})
    expect(await listReaders()).toEqual([visitor, leader, member, guest, ''])
  },
)

it('validates the __context of a call', async () => {
  const create = (timezone: string) =>
    call(visitor, 'community-createCommunity', {__context: {timezone}, name: 'Walkers'})
  expect(await succeeds(create('Asia/Tokyo'))).toBe(true)
  expect(await succeeds(create('A'.repeat(5_000_000)))).toBe(false)
})

it('doesn’t let users join the support group', async () => {
  const communityId = 'support'
  expect(await succeeds(call(visitor, 'members-joinCommunity', {communityId}))).toBe(false)
  expect(read(`communityMembers/${communityId}/${visitor}`)).toBeNull()
})

it.each([
  ['a leader', leader, true],
  ['a member with the role', member, false],
  ['a signed-out user', '', false],
])('checks whether %s can read a secret role: %p', async (_, userId, expected) => {
  world.database.write({[`communityRoles/${group}/sample-captains/secret`]: true})
  const roleId = 'sample-captains'
  const fetchData = (type: string, more = {}) =>
    call(userId, 'api-fetch', {communityId: group, type, ...more})
  expect(await succeeds(fetchData('roleDetails', {roleId}))).toBe(expected)
  const lists = await Promise.allSettled([
    fetchData('roleAssignments'),
    fetchData('userProfileDetails', {userId: member}),
    fetchData('communityState').then(state => Object(state).communityRoles),
  ])
  const isRevealed = lists.map(list => JSON.stringify(list).includes(roleId))
  expect(isRevealed).toEqual([expected, expected, expected])
})

it('shows the members of a role only to members of the group', async () => {
  const role = {communityId: group, roleId: 'sample-captains', type: 'roleDetails'}
  const answers = await Promise.all(['', visitor, member].map(id => call(id, 'api-fetch', role)))
  expect(answers).toMatchObject([
    {memberUserIds: []},
    {memberUserIds: []},
    {memberUserIds: expect.arrayContaining([member])},
  ])
})

it('invites to a duplicated event only people whom the host can message or who attended the original', async () => {
  const invite = async (userIds: string[]) => {
    await call(member, 'api-create', {eventId: 'event', type: 'eventInvites', userIds})
    return Object.keys(world.database.read<object>('eventAttendance/v2/event') ?? {}).toSorted()
  }
  const [friend, blocker] = ['sample-neighbour-02', 'sample-neighbour-04']
  await block(blocker, member)
  world.database.write({'eventAttendance/v2/event': null})
  const personal = {communityId: undefined, hostUserIds: {[member]: true}, ownerId: member}
  saveEvent(world.database, 'earlier', {...personal, name: 'Picnic', timestamp: 1})
  storeEvent({...personal, duplicateFromEventId: 'earlier'})
  expect(await invite([friend, blocker, visitor])).toEqual([member, friend].toSorted())
  world.database.write({[`eventAttendance/v2/earlier/${visitor}`]: {going: 'yes'}})
  expect(await invite([visitor])).toContain(visitor)
})

it('limits the e-mail invitations of a user per day', async () => {
  const send = (first: number, count: number) =>
    succeeds(
      call(leader, 'invites-sendEmailInvites', {
        communityId: group,
        emails: Array.from({length: count}, (_, index) => `ada${first + index}@example.com`),
      }),
    )
  expect([await send(0, 500), await send(0, 500), await send(500, 1)]).toEqual([true, true, false])
})

const joinChat = (userId: string) =>
  world.database.write({[`chatMembers/event/members/${userId}/joinTimestamp`]: 1})
const sendMessage = () =>
  call(leader, 'chat-sendNewMessage', {
    message: {content: 'Between us', ownerId: leader},
    messageId: 'message',
    threadId: 'event',
  })
const role = 'sample-captains'
const garden = 'sample-garden'
const setCohostingGroups = (collaborators: EventRecord['collaborators']) =>
  storeEvent({collaborators, requiresCommunitySignUp: true})

it.each([
  [
    'a role',
    () => storeEvent({roleIds: {[role]: true}}),
    () => world.database.write({[`communityRoleMembers/${group}/${role}/${visitor}`]: null}),
  ],
  [
    'access to an event that is now limited to a role',
    () => storeEvent(),
    () => storeEvent({roleIds: {other: true}}),
  ],
  [
    'the membership, after answering “maybe” to a members-only event',
    async () => {
      storeEvent({requiresCommunitySignUp: true})
      await sendRsvp(visitor, 'maybe')
    },
    () => call(visitor, 'api-remove', {communityId: group, type: 'communityMember'}),
  ],
  [
    'access because their group no longer co-hosts the event',
    () => {
      world.database.write({[`communityMembers/${group}/${visitor}`]: null})
      joinGroup(world.database, garden, visitor)
      setCohostingGroups({[garden]: {status: 'accepted'}})
    },
    () => setCohostingGroups({}),
  ],
])('sends no event chat messages to a user who has lost %s', async (_, gain, lose) => {
  joinGroup(world.database, group, visitor, {
    changes: {[`communityRoleMembers/${group}/${role}/${visitor}`]: true},
  })
  await gain()
  joinChat(visitor)
  expect(mayRead(visitor, 'chatMessages/event')).toBe(true)
  await lose()
  expect(mayRead(visitor, 'chatMessages/event')).toBe(false)
  await sendMessage()
  const name = String(read(`userSettings/${visitor}/fullName`))
  const notifications = printed.filter(line => line.includes('Between us'))
  expect(notifications.filter(line => line.includes(name))).toEqual([])
  expect(read(`userChatState/event/${visitor}/event`)).toBeNull()
})

it('doesn’t show an event that is limited to roles to all members after a chat message', async () => {
  storeEvent({roleIds: {[role]: true}})
  await sendMessage()
  expect(read('chatMessages/event')).not.toBeNull()
  expect(read(`communityEvents/${group}/event`)).toBeNull()
})

it('opens the album of a draft only to its editors', async () => {
  storeEvent({isDraft: true})
  const query = {albumId: 'event', type: 'mediaAlbum'}
  expect(await succeeds(call('sample-neighbour-02', 'api-fetch', query))).toBe(false)
  expect(await succeeds(call(leader, 'api-fetch', query))).toBe(true)
})

it('doesn’t notify a user whom somebody else has entered as the sender of a co-hosting invitation', async () => {
  const createGroup = async (name: string) =>
    Object(await call(visitor, 'community-createCommunity', {name})).communityId
  const [one, other] = [await createGroup('One'), await createGroup('Other')]
  const event = {communityId: one, name: 'You won', timestamp: Date.now() + HOUR}
  const eventId = await call(visitor, 'events-createEvent', {
    event: {...event, collaborators: {[other]: {}}},
  })
  const updates = {collaborators: {[other]: {createdBy: member}}}
  await call(visitor, 'api-update', {eventId, type: 'event', updates})
  await call(visitor, 'events-collabAcceptInvite', {communityId: other, eventId})
  expect(read(`events/v2/${String(eventId)}/collaborators/${other}/status`)).toBe('accepted')
  expect(read(`inbox/notifications/${member}/event_${String(eventId)}`)).toBeNull()
})

it('notifies a guest who has blocked the host only if the event is canceled', async () => {
  const guest = 'sample-neighbour-02'
  storeEvent({communityId: undefined, hostUserIds: {[member]: true}, ownerId: member})
  await call(member, 'api-create', {eventId: 'event', type: 'eventInvites', userIds: [guest]})
  await sendRsvp(guest, 'maybe')
  await block(guest, member)
  const update = (updates: object) =>
    call(member, 'api-update', {eventId: 'event', type: 'event', updates})
  const newest = () => read(`inbox/notifications/${guest}/event_event/type`)
  await update({name: 'Answer me', notificationMode: 'rsvpedOnly'})
  expect(newest()).toBeNull()
  await update({canceled: true})
  expect(newest()).toBe('Event_Canceled')
})

it('sends one notification a day about a member who repeatedly leaves and joins', async () => {
  for (let time = 0; time < 3; time += 1) {
    await call(visitor, 'members-joinCommunity', {communityId: group})
    await call(visitor, 'api-remove', {communityId: group, type: 'communityMember'})
  }
  expect(printed.filter(line => line.includes('Is new in'))).toHaveLength(1)
})

it('limits notifications about a user’s plan requests, and rejects those of anonymous users', () => {
  const path = `stripe/subscriptions/membershipPlanRequests/sample-choir/${visitor}`
  const mayRequest = (isAnonymous: boolean) =>
    isAllowed(world, 'write', toPath(path), {...personOf(visitor), isAnonymous}, 'choir-reduced')
  expect([mayRequest(false), mayRequest(true)]).toEqual([true, false])
  for (let time = 0; time < 9; time += 1) world.database.write({[path]: 'choir-reduced'})
  expect(printed.filter(line => /^Notice.*Asks for the membership/.test(line))).toHaveLength(5)
})
