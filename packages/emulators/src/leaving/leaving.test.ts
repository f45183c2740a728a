import {HOUR, WEEK} from '../durations.ts'
import {joinGroup, setLeader, setMembersVisible} from '../records/groupMembers.ts'
import {readRoles} from '../records/membership.ts'
import {openFoundedGroup} from '../testWorld.ts'

const remove = {type: 'communityMember'}

async function openWalk() {
  const founded = await openFoundedGroup()
  const {call, group, leader, member, world} = founded
  const hostUserIds = {[member]: true}
  const eventId = await call<string>(leader, 'events-createEvent', {
    event: {communityId: group, hostUserIds, name: 'Walk', timestamp: Date.now() + HOUR},
    eventType: 'live',
  })
  world.database.write({[`events/v2/${eventId}/ownerId`]: member})
  const read = <T>(path: string) => founded.world.database.read<T>(path)
  return {...founded, eventId, read}
}

it('hands the coming events of a member who leaves over to the group’s leader', async () => {
  const {call, eventId, group, leader, member, read, world} = await openWalk()
  world.database.write({[`welcomeMessages/${group}`]: {greeterUserId: member, message: 'Hi'}})
  await call(member, 'api-remove', {...remove, communityId: group})
  expect(read(`events/v2/${eventId}`)).toMatchObject({
    hostUserIds: {[leader]: true},
    ownerId: leader,
  })
  expect(read(`eventAttendance/v2/${eventId}/${leader}/hosting`)).toBe(true)
  expect(read(`inbox/notifications/${leader}/event_${eventId}/type`)).toBe('Event_NewHost')
  expect(read(`eventAttendance/v2/${eventId}/${member}`)).toMatchObject({going: 'yes'})
  expect(read(`eventAttendance/v2/${eventId}/${member}/hosting`)).toBeNull()
  // New members still see the greeting, but no longer from that member.
  expect(read(`welcomeMessages/${group}`)).toEqual({message: 'Hi'})
})

it('hands events over to a leader who still opens the group, if there is one', async () => {
  const {call, eventId, group, leader, member, read, visitor, world} = await openWalk()
  setLeader(world.database, group, visitor)
  setMembersVisible(world.database, group, {[leader]: false})
  await call(member, 'api-remove', {...remove, communityId: group})
  expect(read(`events/v2/${eventId}/hostUserIds`)).toEqual({[visitor]: true})
})

it('e-mails a member who gets no pushes what the last leader leaves to them', async () => {
  const {call, group, leader, member, printed, world} = await openFoundedGroup()
  world.database.write({
    [`payoutLinkers/${group}`]: leader,
    [`userSettings/${member}/email`]: 'member@example.com',
  })
  const hostUserIds = {[leader]: true, [member]: true}
  const event = {communityId: group, hostUserIds, name: 'Walk', timestamp: Date.now() + HOUR}
  await call(leader, 'events-createEvent', {event})
  printed.length = 0
  await call(leader, 'api-remove', {...remove, communityId: group})
  const mails = printed.filter(line => line.startsWith('E-mail')).join()
  for (const text of ['only host', 'bank account', 'You lead the group']) {
    expect(mails).toContain(text)
  }
})

it.each([
  ['when the other one leaves', 'sample-member', 'Event_NewHost'],
  ['unless they have removed the other one themselves', 'sample-leader', null],
])('notifies an event’s only remaining host %s', async (_, removerId, type) => {
  const {call, group, leader, member, read} = await openWalk()
  const hostUserIds = {[leader]: true, [member]: true}
  const event = {communityId: group, hostUserIds, name: 'Walk', timestamp: Date.now() + HOUR}
  const eventId = await call<string>(leader, 'events-createEvent', {event})
  await call(removerId, 'api-remove', {...remove, communityId: group, memberUserId: member})
  expect(read(`inbox/notifications/${leader}/event_${eventId}/type`)).toBe(type)
})

it('hands over a recurring event whose host is banned right after an occurrence has ended', async () => {
  const {call, eventId, group, leader, member, read, world} = await openWalk()
  const [timestamp, timestampEnd] = [Date.now() - HOUR, Date.now() - 1]
  const weekly = {recurrenceInterval: 1, recurrenceUnits: 'weeks', timestamp, timestampEnd}
  const event = read<object>(`events/v2/${eventId}`)
  world.database.write({[`events/v2/${eventId}`]: {...event, ...weekly}})
  await call(leader, 'members-banMember', {communityId: group, memberId: member})
  const nextId = read<string>(`eventRepetitions/${eventId}`)
  expect(read(`events/v2/${nextId}`)).toMatchObject({
    hostUserIds: {[leader]: true},
    ownerId: leader,
  })
  expect(read(`eventAttendance/v2/${nextId}/${member}`)).toBeNull()
})

it('withdraws the event invitations that a banned user has sent', async () => {
  const {call, eventId, group, leader, member, read, world} = await openWalk()
  const outsider = 'sample-supporter'
  world.database.write({
    [`chatLookup/${member}/${outsider}`]: 'c1',
    [`chatLookup/${outsider}/${member}`]: 'c1',
  })
  await call(member, 'api-create', {eventId, type: 'eventInvites', userIds: [outsider]})
  const answerPath = `eventAttendance/v2/${eventId}/${outsider}`
  expect(read(`${answerPath}/going`)).toBe('invited')
  await call(leader, 'members-banMember', {communityId: group, memberId: member})
  expect(read(answerPath)).toBeNull()
})

it('doesn’t let removed members announce in their past events, or edit these after they join again', async () => {
  const {call, eventId, group, join, leader, member, world} = await openWalk()
  world.database.write({[`events/v2/${eventId}/timestamp`]: Date.now() - 24 * HOUR})
  const rename = () =>
    call(member, 'api-update', {eventId, type: 'event', updates: {name: 'Once more'}})
  const message = {content: 'Hi', flags: {announce: true}, ownerId: member}
  const announce = (messageId: string) =>
    call(member, 'chat-sendNewMessage', {message, messageId, threadId: eventId})
  await rename()
  await announce('m1')
  await call(leader, 'api-remove', {...remove, communityId: group, memberUserId: member})
  await expect(announce('m2')).rejects.toMatchObject({code: 'permission-denied'})
  await join(member)
  await expect(rename()).rejects.toMatchObject({code: 'permission-denied'})
})

it('lets hosts who left the group by themselves announce in their past events', async () => {
  const {call, eventId, group, member, world} = await openWalk()
  world.database.write({[`events/v2/${eventId}/timestamp`]: Date.now() - 24 * HOUR})
  await call(member, 'api-remove', {...remove, communityId: group})
  const message = {content: 'Photos!', flags: {announce: true}, ownerId: member}
  await call(member, 'chat-sendNewMessage', {message, messageId: 'm1', threadId: eventId})
  expect(world.database.read(`chatMessages/${eventId}/m1`)).toMatchObject({content: 'Photos!'})
})

it('doesn’t let removed members manage the topics they created after they join again', async () => {
  const {call, group, join, leader, member, world} = await openFoundedGroup()
  setLeader(world.database, group, member)
  const topic = {communityId: group, title: 'Routes'}
  const {threadId} = await call<{threadId: string}>(member, 'threads-createTopic', topic)
  await call(leader, 'api-remove', {...remove, communityId: group, memberUserId: member})
  await join(member)
  const joined = {currentState: 'subscribed', currentStateTimestamp: Date.now()}
  world.database.write({[`threadState/${member}/${group}/${threadId}`]: joined})
  const message = {content: 'Hi', flags: {announce: true}, ownerId: member}
  const refused = {code: 'permission-denied'}
  const announce = call(member, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
  await expect(announce).rejects.toMatchObject(refused)
  const deletion = call(member, 'api-remove', {threadId, type: 'topic'})
  await expect(deletion).rejects.toMatchObject(refused)
})

it('updates an event’s name in inboxes only for people who still have access', async () => {
  const {call, eventId, group, leader, member, read, visitor} = await openWalk()
  const roleId = await call<string>(leader, 'api-create', {
    communityId: group,
    name: 'Board',
    type: 'role',
    userIds: [leader, visitor],
  })
  const update = (updates: object) => call(leader, 'api-update', {eventId, type: 'event', updates})
  await update({notificationMode: 'allMembers', notes: 'Bring a lamp', roleIds: {[roleId]: true}})
  await call(leader, 'api-remove', {roleId, type: 'roleMember', userId: visitor})
  await update({name: 'Surprise'})
  const title = (userId: string) => read(`inbox/notifications/${userId}/event_${eventId}/title`)
  expect([title(member), title(visitor)]).toEqual(['Surprise', null])
})

it.each([
  ['the last leader leaves', false],
  ['the last leader appoints them instead', true],
])('hands open requests over to a new leader when %s', async (_, isAppointed) => {
  const {call, eventId, leader, member, read, visitor, world} = await openWalk()
  const {communityId} = await call<{communityId: string}>(visitor, 'community-createCommunity', {
    name: 'Day walkers',
  })
  const newLeader = 'sample-supporter'
  joinGroup(world.database, communityId, newLeader)
  const collaborators = {[communityId]: {createdBy: member}}
  await call(member, 'api-update', {eventId, type: 'event', updates: {collaborators}})
  await call(leader, 'members-requestToJoin', {communityId})
  const rejected = 'sample-neighbour-11'
  const planRequests = `stripe/subscriptions/membershipPlanRequests/${communityId}`
  for (const userId of [member, rejected]) {
    world.database.write({[`${planRequests}/${userId}`]: 'monthly'})
  }
  // A group rep rejects the join request, which doesn't delete the plan request.
  world.database.write({[`communityProspects/${communityId}/${rejected}`]: null})
  const roleId = readRoles(world.database, communityId)[0]?.id
  const readPendingEventTime = () =>
    read(`communityProfiles/${communityId}/latestPendingEventTimestamp`)
  const pendingEventTime = readPendingEventTime()
  await (isAppointed
    ? call(visitor, 'api-update', {roleId, type: 'role', userIds: [newLeader]})
    : call(visitor, 'api-remove', {...remove, communityId}))
  expect(read(`inbox/notifications/${newLeader}`)).toMatchObject({
    [`collab_${eventId}`]: {type: 'Event_CollabInvite'},
    [`planRequest_${communityId}_${member}`]: {type: 'Prospect_NewPending'},
    [`prospect_${communityId}_${leader}`]: {type: 'Prospect_NewPending'},
  })
  expect(read(`inbox/notifications/${newLeader}`)).not.toHaveProperty(
    `planRequest_${communityId}_${rejected}`,
  )
  const formerInbox = Object.values(read<object>(`inbox/notifications/${visitor}`) ?? {})
  expect(formerInbox.map(({type}) => type)).not.toContain('Prospect_NewPending')
  // Makes their devices reload the group's drafts and invitations.
  expect(readPendingEventTime()).toBeGreaterThan(Number(pendingEventTime))
})

it('notifies an event’s hosts of a new hosting group, but not a banned user who had invited it', async () => {
  const {call, eventId, group, leader, member, read, visitor} = await openWalk()
  const {communityId} = await call<{communityId: string}>(visitor, 'community-createCommunity', {
    name: 'Day walkers',
  })
  const collaborators = {[communityId]: {createdBy: member}}
  await call(member, 'api-update', {eventId, type: 'event', updates: {collaborators}})
  await call(leader, 'members-banMember', {communityId: group, memberId: member})
  await call(visitor, 'events-collabAcceptInvite', {communityId, eventId})
  const typeFor = (userId: string) => read(`inbox/notifications/${userId}/event_${eventId}/type`)
  expect(typeFor(leader)).toBe('Event_CollabAccepted')
  expect(typeFor(member)).not.toBe('Event_CollabAccepted')
})

it('notifies the user who invited a group when it declines, and removes the invitation', async () => {
  const {call, eventId, leader, read, visitor} = await openWalk()
  const {communityId} = await call<{communityId: string}>(visitor, 'community-createCommunity', {
    name: 'Day walkers',
  })
  const updates = {collaborators: {[communityId]: {createdBy: leader}}}
  await call(leader, 'api-update', {eventId, type: 'event', updates})
  const request = () => read(`inbox/notifications/${visitor}/collab_${eventId}`)
  expect(request()).not.toBeNull()
  await call(visitor, 'events-collabDeclineInvite', {communityId, eventId})
  expect(request()).toBeNull()
  expect(read(`inbox/notifications/${leader}/event_${eventId}/body`)).toMatch(/^Day walkers decl/)
})

it.each([
  ['removed', 'api-remove', ['eventChat']],
  ['banned', 'members-banMember', []],
])(
  'keeps only inbox items about their own registrations and chats for a user who was %s',
  async (_, name, ofPlace) => {
    const {call, eventId, group, leader, read, visitor, world} = await openWalk()
    await call(visitor, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: visitor})
    const items = {
      announced: ['event_other', `/events/${group}/other`, 'Event_NewEvent'],
      direct: ['thread_direct', '/directs/direct', 'Chat_NewMessage'],
      eventChat: [`thread_${eventId}`, `/events/${group}/${eventId}/chat`, 'Chat_NewMessage'],
      newcomer: [`member_${group}_new`, `/members/${group}/new`, 'Members_NewMember'],
      refunded: ['event_former', `/events/${group}/former`, 'Event_Changed'],
      topic: ['thread_topic', `/topics/${group}/topic`, 'Chat_NewMessage'],
    }
    const bell = `inbox/notifications/${visitor}`
    const inbox = Object.values(items).map(([id, deepLink, type]) => [id, {deepLink, type}])
    world.database.write({[bell]: Object.fromEntries(inbox)})
    const [communityId, memberId] = [group, visitor]
    const payload = {communityId, memberId, memberUserId: visitor, type: 'communityMember'}
    await call(leader, name, payload)
    const left = Object.keys(items).filter(item =>
      read(`${bell}/${items[item as keyof typeof items][0]}`),
    )
    expect(left).toEqual(['direct', ...ofPlace, 'refunded'])
  },
)

it('removes a blocked user from the host’s personal events', async () => {
  const {call, leader, member, world} = await openFoundedGroup()
  const event = {communityId: '', name: 'Curry at my place', timestamp: Date.now() + HOUR}
  const eventId = await call<string>(member, 'events-createEvent', {event})
  await call(leader, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: leader})
  await call(member, 'api-create', {type: 'userBlock', userId: leader})
  expect(world.database.read(`eventAttendance/v2/${eventId}/${leader}`)).toBeNull()
  const inboxText = world.database.read(`inbox/notifications/${leader}/event_${eventId}/body`)
  expect(inboxText).toMatch('no longer registered')
})

it('cancels a group’s coming events when its last member leaves', async () => {
  const {call, eventId, group, leader, member, read, visitor} = await openWalk()
  const rsvp = {eventId, rsvpStatus: 'yes', userId: visitor}
  await call(visitor, 'events-updateOneRsvp', rsvp)
  for (const id of [visitor, member]) {
    await call(id, 'api-remove', {...remove, communityId: group})
  }
  expect(read(`events/v2/${eventId}/canceled`)).toBeNull()
  await call(leader, 'api-remove', {...remove, communityId: group})
  expect(read(`events/v2/${eventId}/canceled`)).toBe(true)
  expect(read(`inbox/notifications/${visitor}/event_${eventId}/type`)).toBe('Event_Canceled')
})

it('removes a former host from an event that has only paid tickets left', async () => {
  const {call, eventId, group, member, read, world} = await openWalk()
  const registrationTypes = {
    closed: {closed: true, name: 'Going'},
    ticket: {name: 'Ticket', priceInCents: 2000},
  }
  world.database.write({[`events/v2/${eventId}/registrationTypes`]: registrationTypes})
  await call(member, 'api-remove', {...remove, communityId: group})
  expect(read(`eventAttendance/v2/${eventId}/${member}`)).toBeNull()
})

it('removes former members from events for roles, unless they have paid', async () => {
  const {call, eventId, group, leader, member, read, visitor, world} = await openWalk()
  const role = {communityId: group, id: 'r1', name: 'Board', order: 9, roleType: 'custom'}
  world.database.write({
    [`communityRoles/${group}/r1`]: role,
    [`communityRoleMembers/${group}/r1`]: {[member]: true, [visitor]: true},
    [`events/v2/${eventId}/roleIds`]: {r1: true},
  })
  const rsvp = {eventId, rsvpStatus: 'yes', userId: visitor}
  await call(visitor, 'events-updateOneRsvp', rsvp)
  world.database.write({[`stripe/eventPayments/${group}/${eventId}/${visitor}`]: {status: 'paid'}})
  for (const memberUserId of [member, visitor]) {
    await call(leader, 'api-remove', {...remove, communityId: group, memberUserId})
  }
  const going = (userId: string) => read(`eventAttendance/v2/${eventId}/${userId}/going`)
  expect([going(member), going(visitor)]).toEqual([null, 'yes'])
  expect(Object.keys(read<object>(`chatMembers/${eventId}/members`) ?? {})).not.toContain(member)
})

it.each([
  ['leaves', {type: 'communityMember'}],
  ['stops leading it', {type: 'roleMember', userId: 'sample-leader'}],
])('makes another leader the group’s owner when its founder %s', async (_, change) => {
  const {call, group, leader, member, world} = await openFoundedGroup()
  const roleId = readRoles(world.database, group)[0]?.id
  setLeader(world.database, group, member)
  const leaderMessage = {authorId: leader, body: 'Sing!'}
  world.database.write({
    [`stripe/subscriptions/groupSettings/${group}`]: {active: true, leaderMessage},
  })
  await call(leader, 'api-remove', {...change, communityId: group, roleId})
  expect(world.database.read(`communities/${group}/ownerId`)).toBe(member)
  // The message then appears under the owner's name.
  expect(world.database.read(`communityProfiles/${group}/leaderMessage`)).toEqual({body: 'Sing!'})
})

it('removes users from events for a role that they lose, unless they have paid, checked in or been invited', async () => {
  const {call, eventId, group, leader, member, read, visitor, world} = await openWalk()
  const roleId = await call<string>(leader, 'api-create', {
    communityId: group,
    name: 'Board',
    type: 'role',
    userIds: [visitor],
  })
  const answerPath = `eventAttendance/v2/${eventId}/${visitor}`
  const payment = `stripe/eventPayments/${group}/${eventId}/${visitor}`
  const setRole = (userIds: string[]) =>
    call(leader, 'api-update', {name: 'Board', roleId, type: 'role', userIds})
  const loseRole = async (going: string, {checkedIn = false, isPaid = false} = {}) => {
    await setRole([visitor, leader])
    world.database.write({
      [`events/v2/${eventId}/roleIds`]: {[roleId]: true},
      [payment]: isPaid ? {status: 'paid'} : null,
      [answerPath]: {checkedIn, going, registrationTypeId: 'going'},
    })
    await setRole([leader])
    return read(`${answerPath}/going`)
  }
  expect(await loseRole('yes')).toBeNull()
  expect(read(`inbox/notifications/${visitor}/event_${eventId}/body`)).toMatch('no longer')
  expect(await loseRole('invited')).toBe('invited')
  expect(await loseRole('yes', {isPaid: true})).toBe('yes')
  expect(await loseRole('yes', {checkedIn: true})).toBe('yes')
  expect(read(`eventAttendance/v2/${eventId}/${member}/going`)).toBe('yes')
  // When the role itself is deleted, hosts have to choose another one.
  world.database.write({[payment]: null})
  await setRole([visitor])
  await call(leader, 'api-remove', {roleId, type: 'role'})
  expect(read(`${answerPath}/going`)).toBe('yes')
})

it.each([
  ['is taken from them', 'api-update', {type: 'role', userIds: []}],
  ['is deleted', 'api-remove', {type: 'role'}],
  ['loses that permission', 'api-update', {type: 'rolePermissions'}],
])(
  'removes a user who could edit all events from an event for another role when their role %s',
  async (_, name, change) => {
    const {call, eventId, group, leader, member, read, visitor, world} = await openWalk()
    const createRole = (title: string, userIds: string[]) =>
      call<string>(leader, 'api-create', {communityId: group, name: title, type: 'role', userIds})
    const editors = await createRole('Editors', [visitor])
    const board = await createRole('Board', [])
    const answerPath = `eventAttendance/v2/${eventId}/${visitor}`
    const purpose = {communityId: group, eventId, paymentId: 'p1', userId: visitor}
    world.database.write({
      [`communityRoles/${group}/${editors}/permissions/eventsWrite`]: true,
      [`eventHolds/${eventId}/${visitor}`]: {groupId: group, intentId: 'pi_1'},
      [`events/v2/${eventId}/roleIds`]: {[board]: true},
      'paymentProvider/intents/pi_1': {
        amount: 2000,
        id: 'pi_1',
        purpose: {...purpose, type: 'eventPayment'},
        status: 'succeeded',
      },
      [answerPath]: {going: 'yes', registrationTypeId: 'going'},
      [`stripe/eventPayments/${group}/${eventId}/${visitor}`]: {
        priceInCents: 2000,
        registrationTypeId: 'going',
        status: 'paid',
      },
    })
    const data = {eventsWriteRoleIds: [board], name: 'Editors', roleId: editors}
    await call(leader, name, {communityId: group, ...data, ...change})
    expect(read(answerPath)).toBeNull()
    expect(read(`inbox/notifications/${visitor}/event_${eventId}/body`)).toMatch('refunded')
    expect(read(`eventAttendance/v2/${eventId}/${member}/going`)).toBe('yes')
  },
)

it('keeps the places of former leaders who were invited', async () => {
  const {call, eventId, group, leader, member, read, visitor, world} = await openWalk()
  setLeader(world.database, group, visitor)
  const roleId = await call<string>(leader, 'api-create', {
    communityId: group,
    name: 'Board',
    type: 'role',
  })
  world.database.write({[`events/v2/${eventId}/roleIds`]: {[roleId]: true}})
  await call(member, 'api-create', {eventId, type: 'eventInvites', userIds: [visitor]})
  await call(visitor, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: visitor})
  setLeader(world.database, group, visitor, false)
  expect(read(`eventAttendance/v2/${eventId}/${visitor}/going`)).toBe('yes')
})

it('e-mails a user who deletes their account nothing about the events that they leave', async () => {
  const {call, eventId, group, printed, visitor, world} = await openWalk()
  world.database.write({
    [`communityRoles/${group}/r1`]: {communityId: group, id: 'r1', roleType: 'custom'},
    [`communityRoleMembers/${group}/r1`]: {[visitor]: true},
    [`eventAttendance/v2/${eventId}/${visitor}`]: {going: 'yes'},
    [`events/v2/${eventId}/roleIds`]: {r1: true},
    [`userSettings/${visitor}/email`]: 'visitor@example.com',
  })
  printed.length = 0
  await call(visitor, 'user-deleteAccount')
  expect(printed.filter(line => line.startsWith('E-mail'))).toEqual([])
})

it('removes the places and the name of a user who deletes their account', async () => {
  const {call, eventId, group, leader, member, read, visitor, world} = await openWalk()
  const feedback = {rating: 4, testimonialText: 'Fine'}
  await call(member, 'feedback-submitFeedback', {communityId: group, feedback})
  const name = read<string>(`userSettings/${member}/fullName`)!
  const {threadId} = await call<{threadId: string}>(member, 'chat-createNewChat', {
    userIds: [leader],
  })
  const message = {content: 'Look!', mentions: {[leader]: {fullName: 'Maya'}}, ownerId: member}
  await call(member, 'chat-sendNewMessage', {message, messageId: 'm1', threadId})
  const trio = await call<{threadId: string}>(member, 'chat-createNewChat', {
    userIds: [leader, visitor],
  })
  await call(member, 'api-create', {eventId, type: 'eventInvites', userIds: [visitor]})
  const email = 'kenji@example.com'
  world.accounts.update(world.accounts.get(member)!, {confirmedEmail: email})
  await call(leader, 'invites-sendEmailInvites', {communityId: group, emails: [email]})
  await call(member, 'user-deleteAccount')
  expect(read(`inbox/notifications/${leader}/thread_${threadId}`)).toBeNull()
  // The other user can still read the chat.
  expect(read(`userChatState/direct/${leader}/${threadId}/chatName`)).toBe('Deleted account')
  expect(Object.keys(read(`chatMembers/${trio.threadId}/members`)!)).toEqual([leader, visitor])
  expect(read(`userChatState/group/${leader}/${trio.threadId}/chatName`)).not.toContain('Deleted')
  const answer = {message: {content: 'Where?', ownerId: leader}, messageId: 'm2', threadId}
  await expect(call(leader, 'chat-sendNewMessage', answer)).rejects.toMatchObject({
    details: {reason: 'account-deleted'},
  })
  expect(read(`inbox/notifications/${visitor}/event_${eventId}`)).toMatchObject({
    body: 'You are invited',
    title: 'Walk',
  })
  const left = JSON.stringify([read('inbox'), read('invites/personal')])
  for (const text of [name, email]) expect(left).not.toContain(text)
  expect(read(`eventAttendance/v2/${eventId}/${member}`)).toBeNull()
  const [given] = Object.values(read<object>(`communityFeedback/${group}`) ?? {})
  expect(given).toMatchObject({anonymous: true, testimonialText: 'Fine', userId: 'anonymous'})
  expect(given).not.toHaveProperty('submitter')
})

it('cancels the personal events of a deleted user, or hands them over to active hosts', async () => {
  const {call, leader, member, visitor, world} = await openFoundedGroup()
  const event = {communityId: '', name: 'Curry at my place', timestamp: Date.now() + HOUR}
  const plan = (hostIds: string[]) =>
    call<string>(member, 'events-createEvent', {
      event: {...event, hostUserIds: Object.fromEntries(hostIds.map(id => [id, true]))},
      eventType: 'live',
    })
  const [own, shared, named] = [
    await plan([member]),
    await plan([member, leader]),
    await plan([member, leader]),
  ]
  const draft = await call<string>(member, 'events-createEvent', {event, eventType: 'draft'})
  const message = {content: 'I bring rice', ownerId: leader}
  await call(leader, 'chat-sendNewMessage', {message, messageId: 'm1', threadId: shared})
  const asCoHost = await call<string>(leader, 'events-createEvent', {
    event: {...event, hostUserIds: {[leader]: true, [member]: true}},
  })
  const entrust = async (hostIds: string[]) => {
    const hostUserIds = Object.fromEntries([leader, ...hostIds].map(id => [id, true]))
    const id = await call<string>(leader, 'events-createEvent', {event: {...event, hostUserIds}})
    world.database.write({[`events/v2/${id}/hostUserIds/${leader}`]: null})
    return id
  }
  const entrusted = [await entrust([member]), await entrust([member, visitor])]
  const answer = {going: 'yes', lastUpdatedAt: Date.now()}
  world.database.write({[`eventAttendance/v2/${own}/${visitor}`]: answer})
  await call(member, 'user-deleteAccount')
  const read = (path: string) => world.database.read(path)
  expect(read(`events/v2/${own}/canceled`)).toBe(true)
  expect(read(`inbox/notifications/${visitor}/event_${own}/type`)).toBe('Event_Canceled')
  expect(read(`events/v2/${shared}`)).toMatchObject({
    hostUserIds: {[leader]: true},
    ownerId: leader,
  })
  expect(read(`events/v2/${shared}/canceled`)).toBeNull()
  expect(read(`events/v2/${named}/canceled`)).toBe(true)
  expect(read(`events/v2/${draft}`)).toBeNull()
  for (const eventId of [asCoHost, ...entrusted]) {
    expect(read(`events/v2/${eventId}`)).toMatchObject({hostUserIds: {[leader]: true}})
    expect(read(`events/v2/${eventId}/canceled`)).toBeNull()
  }
})

it('cancels a personal event if its creator has deleted their account too', async () => {
  const {call, leader, member, world} = await openFoundedGroup()
  const event = {hostUserIds: {[leader]: true, [member]: true}, name: 'Curry at my place'}
  const plan = () =>
    call<string>(leader, 'events-createEvent', {event: {...event, timestamp: Date.now() + HOUR}})
  const eventIds = [await plan(), await plan()]
  const change = (field: string, value: unknown, ids = eventIds) =>
    world.database.write(Object.fromEntries(ids.map(id => [`events/v2/${id}/${field}`, value])))
  change(`hostUserIds/${leader}`, null, eventIds.slice(1))
  // Past events keep the id of their creator. Afterwards, the other host can set a new date.
  change('timestamp', Date.now() - WEEK)
  await call(leader, 'user-deleteAccount')
  change('timestamp', Date.now() + WEEK)
  await call(member, 'user-deleteAccount')
  expect(eventIds.map(id => world.database.read(`events/v2/${id}/canceled`))).toEqual([true, true])
})

it('shows a group on its members’ profiles when it becomes public or they join, unless they hide it', async () => {
  const {call, group, join, leader, member, visitor, world} = await openFoundedGroup()
  const setPrivate = (isPrivate: boolean) =>
    world.database.write({[`communities/${group}/settings/isPrivate`]: isPrivate})
  const shown = () =>
    [leader, member, visitor].filter(
      id => world.database.read(`userProfiles/${id}/groups/${group}`) === true,
    )
  const friend = 'sample-supporter'
  const discovered = () => world.database.readNumber(`inAppBadges/${friend}/newDiscoveryGroups`)
  world.database.write({[`uploadedContacts/${friend}/phone`]: {'+12025550101': 'Maya'}})
  const before = discovered()
  expect(shown()).toEqual([])
  setPrivate(false)
  expect(shown()).toEqual([leader, member, visitor])
  expect(discovered()).toBe(before + 1)
  world.database.write({[`userProfiles/${member}/groups/${group}`]: null})

  const timestamp = Date.now() + HOUR
  await call(leader, 'events-createEvent', {
    event: {communityId: group, isVisibleToPublic: true, name: 'Walk', timestamp},
    eventType: 'live',
  })
  const listed = async () => {
    const payload = {communityId: group, type: 'groupPage'}
    return (await call<{events: unknown[]}>(friend, 'api-fetch', payload)).events.length
  }
  expect(await listed()).toBe(1)
  setPrivate(true)
  expect([shown(), await listed()]).toEqual([[], 0])
  setPrivate(false)
  expect([shown(), await listed()]).toEqual([[leader, visitor], 1])
  for (const userId of [member, visitor]) {
    await call(userId, 'api-remove', {...remove, communityId: group})
    await join(userId)
  }
  expect(shown()).toEqual([leader, visitor])
})

it('removes the emailed invitation of a user who joins by any route', async () => {
  const {call, group, join, leader, member, read, visitor, world} = await openWalk()
  await call(member, 'api-remove', {...remove, communityId: group})
  await call(visitor, 'api-remove', {...remove, communityId: group})
  const emails = ['other@example.com', 'visitor@example.com']
  world.database.write({[`userSettings/${visitor}/email`]: emails[1]})
  await call(leader, 'invites-sendEmailInvites', {communityId: group, emails})
  const invitees = () => read<Record<string, {email: string}>>(`invites/communityInvitees/${group}`)
  const [inviteId] = Object.entries(invitees() ?? {}).find(([, {email}]) => email === emails[0])!
  await call(member, 'members-joinCommunity', {communityId: group, inviteId})
  expect(Object.values(invitees() ?? {})).toEqual([{email: emails[1]}])
  // An unconfirmed address proves nothing.
  await join(visitor)
  await call(visitor, 'api-remove', {...remove, communityId: group})
  world.database.write({[`userSettings/${member}/email`]: emails[1]})
  await call(member, 'user-deleteAccount')
  expect(Object.values(invitees() ?? {})).toEqual([{email: emails[1]}])
  world.accounts.update(world.accounts.get(visitor)!, {confirmedEmail: emails[1]})
  await join(visitor)
  expect(invitees()).toBeNull()
})

it('removes the emailed invitation of a member who confirms the address or opens its link', async () => {
  const {call, group, leader, printed, read, visitor, world} = await openWalk()
  const email = 'visitor@example.com'
  const hasInvitees = () => read(`invites/communityInvitees/${group}`) !== null
  const invite = async (address: string) => {
    await call(leader, 'invites-sendEmailInvites', {communityId: group, emails: [address]})
    return /\/invite\/(\w+)/.exec(printed.at(-1) ?? '')?.[1]
  }
  const byLink = await invite('other@example.com')
  await call(leader, 'invites-acceptInvite', {inviteId: byLink})
  expect(hasInvitees()).toBe(true)
  await call(visitor, 'invites-acceptInvite', {inviteId: byLink})
  expect(hasInvitees()).toBe(false)

  await invite(email)
  world.accounts.update(world.accounts.get(visitor)!, {confirmedEmail: email})
  expect(hasInvitees()).toBe(false)
  // Invited again, they get no second email. The leader isn't told why.
  const invitee = `invites/communityInvitees/${group}/earlier-version`
  world.database.write({[invitee]: {email}, 'invites/mailed': null})
  const mails = printed.filter(line => line.includes(email)).length
  await invite(email)
  await call(leader, 'invites-resendInvite', {inviteId: 'earlier-version'})
  expect(printed.filter(line => line.includes(email))).toHaveLength(mails)
})

it('updates the phone number that leaders see when a member changes it', async () => {
  const {call, group, member, read, visitor, world} = await openWalk()
  const asked = {gender: true, phoneNumber: true}
  world.database.write({[`communityProfiles/${group}/newMemberSettings`]: asked})
  await call(member, 'members-savePrivateInfo', {
    communityId: group,
    responses: {phoneNumber: '+12025550102'},
  })
  await call(visitor, 'members-savePrivateInfo', {communityId: group, responses: {gender: 'x'}})
  for (const id of [member, visitor]) {
    world.database.write({[`userSettings/${id}/phoneNumber`]: '+12025550199'})
  }
  expect(read(`communityMemberPrivateInfo/${group}/${member}/phoneNumber`)).toBe('+12025550199')
  // Members who have not shared their number keep it private.
  expect(read(`communityMemberPrivateInfo/${group}/${visitor}/phoneNumber`)).toBeNull()
})

it('keeps registered attendees of an event whose role is deleted', async () => {
  const {call, eventId, group, leader, member, visitor} = await openWalk()
  const role = {communityId: group, name: 'Scouts', type: 'role', userIds: [member, visitor]}
  const roleId = await call<string>(leader, 'api-create', role)
  const updates = {isVisibleToPublic: false, roleIds: {[roleId]: true}}
  await call(leader, 'api-update', {eventId, type: 'event', updates})
  await call(visitor, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: visitor})
  await call(leader, 'api-remove', {communityId: group, roleId, type: 'role'})
  const list = {communityId: group, type: 'communityEvents'}
  // Nobody else can see the event, and its hosts have to choose another role.
  const roleIds = {[roleId]: false}
  expect(await call(visitor, 'api-fetch', list)).toMatchObject({events: [{eventId, roleIds}]})
})
