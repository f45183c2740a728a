import {Addresses} from '../../../components/src/config/settings.ts'
import {toPath} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {sendReminders} from '../notifications/reminders.ts'
import {openTestWorld} from '../testWorld.ts'

/** Limits on contacting users who haven't agreed to it. */

const communityId = 'sample-runners'
const [leader, member, visitor] = ['sample-leader', 'sample-member', 'sample-visitor'] as const
const [ann, bob, captain] = ['sample-neighbour-02', 'sample-neighbour-04', 'sample-neighbour-11']

let {call, printed, world} = openTestWorld()
const read = <Value>(path: string) => world.database.read<Value>(path)
const sendMessage = (userId: string, threadId: string, fields: object = {}) =>
  call(userId, 'chat-sendNewMessage', {
    message: {content: 'Hello', ownerId: userId, ...fields},
    messageId: `m${Math.random()}`.replace('.', ''),
    threadId,
  })
const startChat = async (userId: string, userIds: readonly string[]) =>
  (await call<{threadId: string}>(userId, 'chat-createNewChat', {userIds})).threadId
const startTopic = async (userId: string, userIds: readonly string[]) => {
  const topic = {communityId, title: 'Hey', userIds}
  return (await call<{threadId: string}>(userId, 'chat-createCommunityChat', topic)).threadId
}
const listParticipants = (threadId: string) =>
  Object.keys(read<object>(`chatMembers/${threadId}/members`) ?? {}).toSorted()

beforeEach(async () => {
  ;({call, printed, world} = openTestWorld())
  // Allows all members to start topics.
  await call(leader, 'api-update', {communityId, type: 'rolePermissions'})
})

describe('chat of an event', () => {
  const mentionInEventChat = async (status: string) => {
    const event = {
      collaborators: {[communityId]: {createdBy: visitor, status: 'new'}},
      name: 'Sale',
      timestamp: Date.now() + HOUR,
    }
    const eventId = await call<string>(visitor, 'events-createEvent', {event, eventType: 'live'})
    world.database.write({
      [`eventAttendance/v2/${eventId}/${bob}`]: {going: 'invited'},
      [`events/v2/${eventId}/collaborators/${communityId}/status`]: status,
    })
    await call(ann, 'events-updateOneRsvp', {eventId, rsvpStatus: 'maybe', userId: ann})
    const mentions = Object.fromEntries([member, ann, bob].map(id => [id, {fullName: 'You'}]))
    await sendMessage(visitor, eventId, {mentions})
    return [member, ann, bob].filter(id => read(`inbox/notifications/${id}/thread_${eventId}`))
  }

  it.each([
    ['is invited to co-host', 'invited', [ann]],
    ['co-hosts the event', 'accepted', [member, ann, bob]],
  ])('notifies only allowed users about mentions if a group %s', async (_, status, notifiedIds) =>
    expect(await mentionInEventChat(status)).toEqual(notifiedIds),
  )
})

it('doesn’t announce a new member to users whom they have blocked, or who have blocked them', async () => {
  await call(ann, 'api-create', {type: 'userBlock', userId: visitor})
  await call(visitor, 'api-create', {type: 'userBlock', userId: bob})
  await call(visitor, 'members-joinCommunity', {communityId})
  const announced = [ann, bob, member].map(id =>
    read(`inbox/notifications/${id}/member_${communityId}_${visitor}/type`),
  )
  expect(announced).toEqual([null, null, 'Members_NewMember'])
})

it('announces group events of a blocked user, and their changes, only if they are a leader', async () => {
  const eventIds: string[] = []
  for (const author of [member, leader]) {
    await call(ann, 'api-create', {type: 'userBlock', userId: author})
    const event = {
      communityId,
      name: 'Sale',
      notificationMode: 'allMembers',
      timestamp: Date.now() + HOUR,
    }
    eventIds.push(await call<string>(author, 'events-createEvent', {event, eventType: 'live'}))
  }
  const listNews = (userId: string) =>
    eventIds.map(id => read(`inbox/notifications/${userId}/event_${id}/type`))
  expect(listNews(ann)).toEqual([null, 'Event_NewEvent'])
  expect(listNews(bob)).toEqual(['Event_NewEvent', 'Event_NewEvent'])
  const updates = {name: 'Big sale', notificationMode: 'allMembers'}
  await call(member, 'api-update', {eventId: eventIds[0], type: 'event', updates})
  expect([ann, bob].map(id => listNews(id)[0])).toEqual([null, 'Event_Changed'])
})

it.each([
  ['sign-in', 'email'],
  ['other confirmed', 'confirmedEmail'],
])(
  'mails no invitations to the %s address of a user who has blocked the sender',
  async (_, field) => {
    const invite = (emails: string[]) =>
      call(leader, 'invites-sendEmailInvites', {communityId, emails})
    const listMails = () => printed.filter(line => line.includes('invites you to'))
    const addresses = {confirmedEmail: undefined, email: undefined, [field]: 'visitor@example.com'}
    world.accounts.update(world.accounts.get(visitor)!, addresses)
    await call(visitor, 'api-create', {type: 'userBlock', userId: leader})
    await invite(['visitor@example.com'])
    expect(listMails()).toEqual([])
    await invite(['supporter@example.com'])
    expect(listMails()).toEqual([expect.stringContaining('supporter@example.com')])
  },
)

it('sends reports about users to the support team only', async () => {
  const {length} = printed
  await call(ann, 'trustSafety-reportIssue', {entityId: bob, entityType: 'user'})
  const report = `Report about the user ${bob}, from the user ${ann}`
  expect(printed.slice(length)).toEqual([`E-mail to ${Addresses.support}: ${report}`])
})

describe('event without a group', () => {
  const save = (event: object) => {
    const fields = {name: 'Surprise', timestamp: Date.now() + HOUR, ...event}
    return call<string>(leader, 'events-createEvent', {event: fields, eventType: 'live'})
  }
  const changeHosts = (userId: string, eventId: string, ...ids: string[]) => {
    const updates = {hostUserIds: Object.fromEntries(ids.map(id => [id, true]))}
    return call(userId, 'api-update', {eventId, type: 'event', updates})
  }
  const refusal = {details: {reason: 'only-host'}}

  it('needs a host who has agreed', async () => {
    await expect(save({hostUserIds: {[member]: true}})).rejects.toMatchObject(refusal)
    const eventId = await save({hostUserIds: {[leader]: true, [member]: true}})
    expect(read(`inbox/notifications/${member}/event_${eventId}`)).toMatchObject({
      title: 'Surprise',
      type: 'Event_NewHost',
    })
    await expect(changeHosts(leader, eventId, member)).rejects.toMatchObject(refusal)
    await sendMessage(member, eventId)
    await changeHosts(leader, eventId, member)
    expect(read(`events/v2/${eventId}/hostUserIds`)).toEqual({[member]: true})
  })

  it('can be taken over by a co-host', async () => {
    const eventId = await save({hostUserIds: {[leader]: true, [member]: true}})
    await changeHosts(member, eventId, member)
    expect(read(`events/v2/${eventId}/hostUserIds`)).toEqual({[member]: true})
  })
})

describe('limits', () => {
  it('new chats', async () => {
    for (let round = 0; round < 50; round += 1) await startChat(member, [ann, bob])
    const refusal = {code: 'resource-exhausted', details: {reason: 'often-today'}}
    await expect(startChat(member, [ann, bob])).rejects.toMatchObject(refusal)
    await expect(startTopic(member, [ann])).rejects.toMatchObject(refusal)
    await startChat(member, [ann])
  })

  it('users added to conversations', async () => {
    const memberIds = Array.from({length: 300}, (_, index) => `runner-${index}`)
    const records = memberIds.flatMap(userId => [
      [`communityMembers/${communityId}/${userId}`, {fullName: userId, joinTimestamp: 1}],
      [`userSettings/${userId}`, {communities: {[communityId]: true}, fullName: userId}],
    ])
    world.database.write(Object.fromEntries(records))
    for (const userId of memberIds) await startChat(leader, [userId])
    await startChat(leader, memberIds)
    for (let round = 0; round < 3; round += 1) await startTopic(leader, memberIds)
    await startTopic(member, memberIds)
    const mentions = Object.fromEntries(memberIds.map(userId => [userId, {fullName: 'You'}]))
    await sendMessage(leader, 'sample-saturdays', {mentions})
    for (const attempt of [
      startTopic(member, memberIds),
      sendMessage(member, 'sample-saturdays', {mentions}),
    ]) {
      await expect(attempt).rejects.toMatchObject({code: 'resource-exhausted'})
    }
  })

  it('notifications about a group’s join requests and new members', async () => {
    const group = {communityId: 'sample-garden'}
    const userIds = Array.from({length: 31}, (_, index) => `newcomer-${index}`)
    for (const userId of userIds) {
      world.database.write({[`userSettings/${userId}/fullName`]: userId})
      await call(userId, 'members-requestToJoin', group)
    }
    for (const prospectUserId of userIds) {
      await call(leader, 'members-approveCommunityProspect', {...group, prospectUserId})
    }
    const count = (text: RegExp) => printed.filter(line => text.test(line)).length
    expect([/^Notice.*Asks to join/, /^E-mail.*Asks to join/].map(count)).toEqual([30, 30])
    expect([/^Notice.*Is new in/, /^Notice.*Maya.*Is new in/].map(count)).toEqual([10, 0])
  })

  it('notifications about becoming a host', async () => {
    for (let round = 0; round < 31; round += 1) {
      const hostUserIds = {[leader]: true, [member]: true}
      const event = {hostUserIds, name: 'Walk', timestamp: Date.now() + HOUR}
      await call(leader, 'events-createEvent', {event, eventType: 'live'})
    }
    expect(printed.filter(line => /^Notice.*made you a host/.test(line))).toHaveLength(30)
  })

  it('e-mails about a place at an event', async () => {
    const event = {name: 'Sale', timestamp: Date.now() + HOUR}
    const eventId = await call<string>(member, 'events-createEvent', {event, eventType: 'live'})
    const answer = (rsvpStatus: string) =>
      call(member, 'events-updateOneRsvp', {eventId, rsvpStatus, userId: leader})
    const countMails = () => printed.filter(line => line.startsWith('E-mail')).length
    const readNotice = () => read<string>(`inbox/notifications/${leader}/event_${eventId}/body`)
    await answer('yes')
    for (let round = 0; round < 31; round += 1) {
      for (const attendanceCapacity of [0, 1]) {
        await call(member, 'api-update', {eventId, type: 'event', updates: {attendanceCapacity}})
      }
    }
    expect([countMails(), readNotice()]).toEqual([60, 'You have a place now'])
    await answer('')
    expect([countMails(), readNotice()]).toEqual([60, expect.stringContaining('no longer')])
  })

  const sale = {name: 'Sale', timestamp: Date.now() + HOUR}
  const create = (fields: object = {}) =>
    call<string>(ann, 'events-createEvent', {event: {...sale, ...fields}})
  const add = async (userId: string) => {
    const eventId = await create()
    await call(ann, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId})
    return {eventId, type: 'event'}
  }
  const offerPlan = (planId: string) => {
    const path = `stripe/subscriptions/membershipPlanAssignments/sample-choir/${leader}`
    world.database.apply([[toPath(path), planId]], ann)
  }
  it.each([
    [
      'canceled events',
      async () => call(ann, 'api-update', {...(await add(leader)), updates: {canceled: true}}),
    ],
    ['deleted events', async () => call(ann, 'api-remove', await add(leader))],
    [
      'events that their other host leaves',
      () => create({communityId, hostUserIds: {[ann]: true, [leader]: true}}),
    ],
    [
      'events of a host who blocks the user',
      async () => {
        await add(leader)
        await call(ann, 'api-create', {type: 'userBlock', userId: leader})
        await call(ann, 'api-remove', {type: 'userBlock', userId: leader})
      },
    ],
    ['plans', () => ['choir-singer', 'choir-soloist'].forEach(offerPlan)],
  ])('pushes and e-mails about %s', async (_, act) => {
    for (let round = 0; round < 61; round += 1) await act()
    await call(ann, 'api-remove', {communityId, type: 'communityMember'})
    const count = (start: string) => printed.filter(line => line.startsWith(start)).length
    expect([count('Notice to Maya'), count('E-mail')]).toEqual([60, 60])
  })

  it('invitations to groups', async () => {
    for (let round = 0; round < 31; round += 1) {
      const group = await call<{communityId: string}>(ann, 'community-createCommunity', sale)
      await call(ann, 'api-create', {...group, type: 'personalInvite', userId: leader})
    }
    expect(printed.filter(line => /^Notice.*invites you/.test(line))).toHaveLength(30)
  })

  it.each([
    ['registers', 'events-updateOneRsvp', {rsvpStatus: 'yes'}],
    ['checks in', 'events-checkInAttendee', {checkedIn: true}],
  ])('users whom a host %s without their consent', async (_, name, fields) => {
    const eventId = await create()
    const addUser = () => call(ann, name, {eventId, userId: leader, ...fields})
    world.rateLimiter.consume('invitations', ann, 500)
    await expect(addUser()).rejects.toMatchObject({code: 'resource-exhausted'})
    expect(read(`eventAttendance/v2/${eventId}/${leader}`)).toBeNull()
  })

  it('reminders of one host’s events', async () => {
    for (let round = 0; round < 31; round += 1) await add(leader)
    sendReminders(world, 'dayOf', sale.timestamp - 1)
    expect(printed.filter(line => /^Notice to Maya.*: Sale at/.test(line))).toHaveLength(30)
  })

  it('invitations to one e-mail address, including those sent again', async () => {
    const send = async () => {
      const group = await call<{communityId: string}>(visitor, 'community-createCommunity', {
        name: 'Sale',
      })
      await call(visitor, 'invites-sendEmailInvites', {...group, emails: ['ada@example.com']})
      const list = read<object>(`invites/communityInvitees/${group.communityId}`) ?? {}
      return Object.keys(list)[0]
    }
    const inviteIds = [await send(), await send(), await send()]
    const sendAgain = (inviteId?: string) => call(visitor, 'invites-resendInvite', {inviteId})
    for (const inviteId of inviteIds.slice(1)) {
      for (let round = 0; round < 3; round += 1) await sendAgain(inviteId)
    }
    await sendAgain(inviteIds[0])
    await expect(sendAgain(inviteIds[0])).rejects.toMatchObject({code: 'resource-exhausted'})
  })

  it('messages within a minute', async () => {
    const threadId = await startChat(member, [ann, bob])
    for (let round = 0; round < 60; round += 1) await sendMessage(member, threadId)
    await expect(sendMessage(member, threadId)).rejects.toMatchObject({
      details: {reason: 'too-fast'},
    })
    await sendMessage(ann, threadId)
  })
})

describe('a user', () => {
  const startChats = async () => {
    const unansweredChats = [
      await startChat(member, [ann]),
      await startChat(member, [ann, bob]),
      await startTopic(member, [ann, bob]),
    ]
    const answeredChats = [await startChat(member, [bob]), await startChat(member, [ann, bob])]
    for (const threadId of [...unansweredChats, ...answeredChats])
      await sendMessage(member, threadId)
    for (const threadId of answeredChats) await sendMessage(bob, threadId)
    return {answered: answeredChats, silent: unansweredChats}
  }

  it('who was banned from a group is removed from chats where nobody replied', async () => {
    const {answered, silent} = await startChats()
    await call(leader, 'members-banMember', {communityId, memberId: member})
    expect(silent.map(listParticipants)).toEqual([[member], [member], []])
    expect(answered.map(listParticipants)).toEqual([
      [member, bob].toSorted(),
      [member, ann, bob].toSorted(),
    ])
    await expect(sendMessage(member, silent[0]!)).rejects.toMatchObject({code: 'permission-denied'})
    await sendMessage(member, answered[0]!)
  })

  it('who was blocked or banned loses their shared events and invitations', async () => {
    const createEvent = (fields: object) => {
      const event = {name: 'Sale', timestamp: Date.now() + HOUR, ...fields}
      return call<string>(member, 'events-createEvent', {event, eventType: 'live'})
    }
    const collaborators = {[communityId]: {createdBy: member, status: 'new'}}
    const eventId = await createEvent({collaborators, hostUserIds: {[ann]: true, [member]: true}})
    const cohostedId = await createEvent({collaborators})
    const acceptance = {communityId, eventId: cohostedId}
    await call(leader, 'events-collabAcceptInvite', acceptance)
    await call(member, 'events-sendEventUserInvites', {eventId, userIds: [bob, captain]})
    const add = {eventId: cohostedId, rsvpStatus: 'yes', userId: bob}
    await call(member, 'events-updateOneRsvp', add)
    await call(bob, 'api-create', {type: 'userBlock', userId: member})
    // Otherwise, they would still be notified when the event is moved or canceled.
    expect(read(`eventAttendance/v2/${cohostedId}/${bob}`)).toBeNull()
    const answers = () =>
      Object.keys(read<object>(`eventAttendance/v2/${eventId}`) ?? {}).toSorted()
    expect(answers()).toEqual([ann, captain, member].toSorted())
    await call(leader, 'members-banMember', {communityId, memberId: member})
    expect(answers()).toEqual([member])
    expect(read(`events/v2/${eventId}/hostUserIds`)).toEqual({[member]: true})
    expect([eventId, cohostedId].map(id => read(`events/v2/${id}/collaborators`))).toEqual([
      null,
      null,
    ])
    expect(read(`communityEvents/${communityId}/${cohostedId}`)).toBeNull()
  })

  it('who has checked in keeps the place that a host gave them, even if they block the host', async () => {
    const event = {name: 'Picnic', timestamp: Date.now()}
    const eventId = await call<string>(member, 'events-createEvent', {event, eventType: 'live'})
    const attendee = {eventId, userId: bob}
    await call(member, 'events-updateOneRsvp', {...attendee, rsvpStatus: 'yes'})
    await call(bob, 'events-checkInAttendee', {...attendee, checkedIn: true})
    await call(bob, 'api-create', {type: 'userBlock', userId: member})
    expect(read(`eventAttendance/v2/${eventId}/${bob}/checkedIn`)).toBe(true)
  })

  it('who was blocked no longer hosts the blocker’s events, except those that were handed over', async () => {
    const createEvent = (eventType: string) => {
      const event = {
        hostUserIds: {[ann]: true, [bob]: true},
        name: 'Sale',
        timestamp: Date.now() + HOUR,
      }
      return call<string>(ann, 'events-createEvent', {event, eventType})
    }
    const eventIds = [
      await createEvent('live'),
      await createEvent('live'),
      await createEvent('draft'),
    ]
    const updates = {hostUserIds: {[bob]: true}}
    await sendMessage(bob, eventIds[1]!)
    await call(ann, 'api-update', {eventId: eventIds[1], type: 'event', updates})
    await call(ann, 'api-create', {type: 'userBlock', userId: bob})
    expect(eventIds.map(id => read(`events/v2/${id}/hostUserIds`))).toEqual([
      {[ann]: true},
      {[bob]: true},
      {[ann]: true},
    ])
    expect(read(`eventAttendance/v2/${eventIds[0]}/${bob}`)).toBeNull()
    expect(printed.filter(line => line.includes('no longer registered'))).toHaveLength(1)
  })

  it('who unblocks somebody finds their direct chat again, even if both had blocked each other', async () => {
    const threadId = await startChat(ann, [bob])
    const lookups: unknown[] = []
    for (const name of ['api-create', 'api-remove']) {
      await call(ann, name, {type: 'userBlock', userId: bob})
      await call(bob, name, {type: 'userBlock', userId: ann})
      lookups.push(read(`chatLookup/${ann}/${bob}`))
    }
    expect(listParticipants(threadId)).toEqual([ann, bob].toSorted())
    // Without a change, devices wouldn't load the chat's partner again.
    expect(lookups).toEqual([null, threadId])
  })

  it('who was blocked by one person stays in chats with the others', async () => {
    const {answered, silent} = await startChats()
    await call(ann, 'api-create', {type: 'userBlock', userId: member})
    expect(silent.filter(threadId => listParticipants(threadId).includes(ann))).toEqual([])
    expect(listParticipants(silent[1]!)).toContain(bob)
    expect(listParticipants(answered[1]!)).toContain(ann)
  })
})
