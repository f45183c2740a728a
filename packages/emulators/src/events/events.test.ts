import {isAllowed} from '../accessRules.ts'
import {runMigrations} from '../migrations.ts'
import {postMilestones} from '../chat/eventUpdates.ts'
import {toPath} from '../database/Database.ts'
import {HOUR, WEEK} from '../durations.ts'
import {joinGroup, setLeader} from '../records/groupMembers.ts'
import {openTestWorld, personOf} from '../testWorld.ts'
import type {Attendance, EventRecord} from './eventRecords.ts'
import {repeatEndedEvents} from './recurrence.ts'
import {saveEvent} from './saveEvent.ts'
import {notifyOfEvent} from './notifyOfEvent.ts'

let mockTexts: string[] = []

// Jest can't load the drawing library.
jest.mock('../pictures.ts', () => ({
  ...jest.requireActual('../pictures.ts'),
  drawPng: async (svg: string) => ({bytes: Buffer.from(svg), contentType: 'image/svg+xml'}),
  drawText: async (lines: readonly {text: string}[]) => {
    mockTexts.push(...lines.map(({text}) => text))
    return {bytes: Buffer.alloc(0), height: 0, width: 0}
  },
}))

const group = 'sample-runners'
const [leader, member, visitor] = ['sample-leader', 'sample-member', 'sample-visitor']

let {call, printed, world} = openTestWorld()
beforeEach(() => {
  ;({call, printed, world} = openTestWorld())
})
const fetch = (userId: string, type: string, data: object = {}) =>
  call(userId, 'api-fetch', {type, ...data})

const add = (fields: EventRecord = {}) =>
  saveEvent(world.database, 'event', {
    communityId: group,
    hostUserIds: {[leader]: true},
    name: 'Event',
    timestamp: Date.now() + HOUR,
    ...fields,
  })
const answer = (userId: string, fields: object = {}, by = userId) =>
  call(by, 'events-updateOneRsvp', {eventId: 'event', rsvpStatus: 'yes', userId, ...fields})
const read = <T>(path: string) => world.database.read<T>(path)
const answerOf = (userId: string) => read<Attendance>(`eventAttendance/v2/event/${userId}`)

describe('an RSVP', () => {
  const guest = {fullName: 'Ann'}
  const oneType = (fields: object) => ({registrationTypes: {ticket: {...fields}}})

  it('can be edited after its ticket type is closed, but only hosts can add guests', async () => {
    add(oneType({guestSettings: {max: 3}}))
    await answer(member, {guests: {ann: guest}})
    add(oneType({closed: true, guestSettings: {max: 3}}))
    const withBen = {guests: {ben: guest}}
    expect(await answer(member, withBen)).toEqual({error: 'registration-closed'})
    expect(await answer(member, {guests: {ann: {fullName: 'Anna'}}})).toEqual({})
    expect(await answer(member, withBen, leader)).toEqual({})
    expect(Object.keys(answerOf(member)?.guests ?? {})).toEqual(['ann', 'ben'])
  })

  it('keeps its guests when the hosts no longer allow any, but gets no others', async () => {
    add(oneType({guestSettings: {max: 3}}))
    await answer(member, {guests: {ann: guest}})
    add(oneType({order: 1}))
    const withBen = {guests: {ann: guest, ben: guest}}
    expect(await answer(member, withBen)).toEqual({error: 'too-many-guests'})
    await answer(member, {guests: {ann: guest}, message: 'Vegetarian'})
    expect(Object.keys(answerOf(member)?.guests ?? {})).toEqual(['ann'])
    await answer(member, {guests: {ann: null}})
    expect(answerOf(member)).not.toHaveProperty('guests')
  })

  it.each<[string, EventRecord, object, object]>([
    ['is accepted', {}, {}, {}],
    ['is refused when the event is canceled', {canceled: true}, {}, {error: 'event-canceled'}],
    ['is refused for a closed type', oneType({closed: true}), {}, {error: 'registration-closed'}],
    [
      'is refused when its ticket type has too few places left',
      oneType({cap: 1, guestSettings: {max: 3}}),
      {guests: {ann: guest}},
      {error: 'too-many-guests'},
    ],
    [
      'is refused with too many guests',
      oneType({guestSettings: {max: 1}}),
      {guests: {ann: guest, ben: guest}},
      {error: 'too-many-guests'},
    ],
    [
      'is refused for a party that is larger than the event’s capacity',
      {attendanceCapacity: 2, ...oneType({guestSettings: {max: 5}})},
      {guests: {ann: guest, ben: guest}},
      {error: 'too-many-guests'},
    ],
    ['is refused without payment', oneType({priceInCents: 500}), {}, {error: 'payment-required'}],
    [
      'is refused while only members with priority access can register',
      {createdAt: Date.now(), priorityAccess: {durationInDays: 1, enabled: true}},
      {},
      {error: 'priority-access-required'},
    ],
    ['is accepted for the waitlist when the event is full', {attendanceCapacity: 0}, {}, {}],
  ])('%s', async (_, event, request, expected) => {
    add(event)
    expect(await answer(member, request)).toEqual(expected)
    expect(answerOf(member) === null).toBe('error' in expected)
  })

  it('is refused if a guest’s id is a number, because devices would store a missing guest', async () => {
    add(oneType({guestSettings: {max: 3}}))
    const refusal = {code: 'invalid-argument'}
    await expect(answer(member, {guests: {1: guest}})).rejects.toMatchObject(refusal)
  })

  it('lists full ticket types separately, except for hosts and users who have them', async () => {
    const ticket = {cap: 1, priceInCents: 0}
    add({registrationTypes: {child: {order: 2}, gone: {closed: true}, ticket}})
    await answer(member, {registrationTypeId: 'ticket'})
    const listIds = async (userId: string) => {
      const types = (types: unknown) => (types as {id: string}[]).map(({id}) => id)
      const {fullTypes, registrationTypes} = (await fetch(userId, 'eventRegistrationTypes', {
        eventId: 'event',
      })) as Record<string, unknown>
      return {full: types(fullTypes), offered: types(registrationTypes)}
    }
    joinGroup(world.database, group, visitor)
    expect(await listIds(visitor)).toEqual({full: ['ticket'], offered: ['child', 'interested']})
    const offered = ['ticket', 'child', 'interested']
    expect(await listIds(member)).toEqual({full: [], offered})
    expect((await listIds(leader)).full).toEqual([])
    expect(await answer(visitor, {registrationTypeId: 'ticket'})).toEqual({
      error: 'registration-closed',
    })
  })

  it('requires a payment for each added guest', async () => {
    add({registrationTypes: {ticket: {guestSettings: {max: 2}, priceInCents: 500}}})
    const payment = {guestPrices: {ann: {priceInCents: 500}}, registrationTypeId: 'ticket'}
    world.database.write({
      [`stripe/eventPayments/${group}/event/${member}`]: {...payment, status: 'scheduled'},
    })
    expect(await answer(member, {guests: {ann: guest}})).toEqual({})
    const larger = await answer(member, {guests: {ann: guest, ben: guest}})
    expect(larger).toEqual({error: 'payment-required'})
  })

  it('keeps its place on the waitlist unless its ticket type changes or guests are added', async () => {
    const type = {guestSettings: {max: 2}}
    add({registrationTypes: {long: type, short: {...type, order: 1}}})
    const clock = jest.spyOn(Date, 'now')
    let now = Date.now()
    const getsNewPlace = async (fields: object) => {
      clock.mockReturnValue((now += 1000))
      await answer(member, {registrationTypeId: 'long', ...fields})
      return answerOf(member)?.timestampLastModified === now
    }
    expect(await getsNewPlace({})).toBe(true)
    expect(await getsNewPlace({message: 'Running late'})).toBe(false)
    expect(await getsNewPlace({guests: {ann: guest}})).toBe(true)
    expect(await getsNewPlace({guests: {ann: null}})).toBe(false)
    expect(await getsNewPlace({registrationTypeId: 'short'})).toBe(true)
    expect(read(`eventNotes/event/${member}`)).toBe('Running late')
    expect(answerOf(member)).not.toHaveProperty('guests')
    clock.mockRestore()
  })

  it('keeps a note private when the hosts add a question later', async () => {
    const note = () => read(`eventNotes/event/${member}`)
    const write = (message: string, isNote = false) =>
      call(member, 'events-updateRsvpMessage', {eventId: 'event', isNote, message})
    add()
    await answer(member)
    await write('Bad back')
    add({attendeeQuestions: 'Shirt size?'})
    // Saved from a form that was opened before the question was added.
    await write('Bad knee', true)
    await answer(member, {rsvpStatus: 'no'})
    await answer(member)
    expect([answerOf(member)?.message, note()]).toEqual([undefined, 'Bad knee'])
    await answer(member, {message: 'M'})
    await write('Bad hip', true)
    expect([answerOf(member)?.message, note()]).toEqual(['M', 'Bad hip'])
    await write('')
    expect([answerOf(member)?.message, note()]).toEqual([undefined, 'Bad hip'])
    await write('', true)
    expect(note()).toBeNull()
  })

  it('keeps both note and answer when the hosts remove their question meanwhile', async () => {
    const texts = () => [answerOf(member)?.message, read(`eventNotes/event/${member}`)]
    const write = (message: string, isNote: boolean) =>
      call(member, 'events-updateRsvpMessage', {eventId: 'event', isNote, message})
    add()
    await answer(member)
    // Both fields are saved after the question is gone.
    await write('Bad knee', true)
    await write('M', false)
    expect(texts()).toEqual(['M', 'Bad knee'])
    await answer(member, {message: 'L'})
    expect(texts()).toEqual(['L', 'Bad knee'])
    const both = `${'M'.repeat(240)} • ${'B'.repeat(240)}`
    await write(both, true)
    expect(texts()).toEqual([undefined, both])
  })

  it('adds non-members to the group, unless the event accepts guests', async () => {
    const isMember = () => read(`communityMembers/${group}/${visitor}`) !== null
    add({requiresCommunitySignUp: false})
    await answer(visitor)
    expect(isMember()).toBe(false)
    add()
    const message = {enabled: true, message: 'Hello!'}
    world.database.write({[`welcomeMessages/${group}`]: message})
    await answer(visitor, {registrationTypeId: 'interested', rsvpStatus: 'maybe'})
    expect(isMember()).toBe(true)
    // The app promises interested users: "Join the chat and get updates".
    expect(read(`chatMembers/event/members/${visitor}`)).not.toBeNull()
    // The registration replaces the rest of the onboarding.
    const mark = `userSettings/${visitor}/groupSettings/${group}/onboardingRequired`
    expect(read(mark)).toBe('greeting')
  })

  it('can be edited after the user’s group has left the event, without joining the other group', async () => {
    joinGroup(world.database, 'sample-garden', visitor)
    const tickets = oneType({guestSettings: {max: 3}})
    add({...tickets, collaborators: {'sample-garden': {status: 'accepted'}}})
    await answer(visitor, {guests: {ann: guest}})
    add(tickets)
    expect(await answer(visitor, {guests: {ann: null}})).toEqual({})
    expect(answerOf(visitor)).not.toHaveProperty('guests')
    expect(read(`communityMembers/${group}/${visitor}`)).toBeNull()
  })

  it('of a former host gets a free ticket type, and is removed if there is none', async () => {
    const types = {a: {priceInCents: 500}, b: {order: 1}, c: {order: 2}}
    add({registrationTypes: types})
    await answer(member, {rsvpStatus: 'maybe'})
    add({hostUserIds: {[leader]: true, [member]: true}, registrationTypes: types})
    add({registrationTypes: types})
    expect(answerOf(member)).toMatchObject({going: 'yes', registrationTypeId: 'b'})
    add({hostUserIds: {[leader]: true, [member]: true}, registrationTypes: types})
    await answer(member, {rsvpStatus: 'maybe'})
    add({registrationTypes: types})
    expect(answerOf(member)).toMatchObject({going: 'maybe', registrationTypeId: 'interested'})
    // Earlier versions stored this for hosts who had been interested.
    world.database.write({[`eventAttendance/v2/event/${leader}/registrationTypeId`]: 'interested'})
    add({hostUserIds: {}, registrationTypes: {a: types.a}})
    expect(answerOf(leader)).toBeNull()
  })

  it('of a former host joins the end of the waitlist, and is removed when they are banned', async () => {
    const hostUserIds = {[leader]: true, [member]: true}
    add({attendanceCapacity: 1, hostUserIds})
    await answer(visitor)
    add({attendanceCapacity: 1})
    expect(read('eventPlaces/event')).toMatchObject({[member]: false, [visitor]: true})
    add({attendanceCapacity: 1, hostUserIds})
    printed.length = 0
    await call(leader, 'members-banMember', {communityId: group, memberId: member})
    expect(answerOf(member)).toBeNull()
    expect(printed.join()).not.toContain('waitlist')
  })

  it('can be made for others only by hosts, and is deleted when withdrawn', async () => {
    add()
    await expect(answer(leader, {}, member)).rejects.toMatchObject({code: 'permission-denied'})
    await answer(member, {}, leader)
    expect(answerOf(member)).toMatchObject({fullName: 'Kenji Morita', going: 'yes'})
    await answer(member, {rsvpStatus: ''})
    expect(answerOf(member)).toBeNull()
    expect(read(`chatMembers/event/members/${member}`)).toBeNull()
    await answer(leader, {rsvpStatus: ''})
    expect(answerOf(leader)).toMatchObject({hosting: true})
  })
})

describe('an event limited to roles', () => {
  const captain = 'sample-neighbour-11'
  const stranger = 'sample-neighbour-02'
  const invited = 'sample-neighbour-04'

  it('loses interested people and members who were invited before it was limited', async () => {
    const interested = {registrationTypeId: 'interested', rsvpStatus: 'maybe'}
    add({requiresCommunitySignUp: false})
    const asked = {going: 'invited', wasInvited: true}
    world.database.write({
      [`eventAttendance/v2/event/${invited}`]: asked,
      [`eventAttendance/v2/event/${visitor}`]: asked,
    })
    await answer(stranger, interested)
    await answer(captain, interested)
    await answer(member)
    world.database.write({
      [`inbox/notifications/${stranger}`]: {
        event_event: {senderId: leader, type: 'Event_NewEvent'},
        thread_event: {body: 'See you at six', senderId: leader, type: 'Chat_NewMessage'},
      },
    })
    const listOpen = () => {
      const isOpen = (id: string) =>
        isAllowed(world, 'read', toPath('chatMessages/event'), personOf(id))
      return [captain, invited, member, stranger, visitor].filter(isOpen)
    }
    expect(listOpen()).toHaveLength(5)
    const roleIds = {'sample-captains': true}
    add({requiresCommunitySignUp: false, roleIds})
    expect(listOpen()).toEqual([captain, member, visitor])
    expect(read(`inbox/notifications/${stranger}`)).toBeNull()
    // People who are invited from now on have access.
    await call(leader, 'api-create', {eventId: 'event', type: 'eventInvites', userIds: [stranger]})
    await answer(stranger, interested)
    add({requiresCommunitySignUp: false, roleIds: {...roleIds, other: true}})
    expect(listOpen()).toEqual([captain, member, stranger, visitor])
    // Left over from an earlier version.
    world.database.write({[`eventAttendance/v2/event/${invited}`]: {going: 'maybe'}})
    runMigrations(world)
    expect(listOpen()).toEqual([captain, member, stranger, visitor])
  })

  it('keeps members whose role is replaced by another one for the event', async () => {
    add({roleIds: {'sample-captains': true, 'sample-mentors': true}})
    await answer(captain)
    await call(leader, 'api-update', {
      addedRoleIds: ['sample-mentors'],
      communityId: group,
      memberUserId: captain,
      removedRoleIds: ['sample-captains'],
      type: 'communityMember',
    })
    expect(answerOf(captain)).toMatchObject({going: 'yes'})
  })

  it('disappears from the notifications of people who lose the role', async () => {
    add({roleIds: {'sample-captains': true}})
    const item = {event_event: {senderId: leader, type: 'Event_NewEvent'}}
    const holders = [captain, member]
    world.database.write(
      Object.fromEntries(holders.map(userId => [`inbox/notifications/${userId}`, item])),
    )
    const role = {roleId: 'sample-captains', type: 'roleMember'}
    await call(leader, 'api-remove', {...role, userId: captain})
    const types = holders.map(id => read(`inbox/notifications/${id}/event_event/type`))
    expect(types).toEqual([null, 'Event_NewEvent'])
  })

  it.each([
    ['a holder of the role', {'sample-captains': true}, captain, true],
    ['a member without it', {'sample-captains': true}, stranger, false],
    ['a holder of a role that was unticked', {'sample-captains': false}, captain, false],
    ['its host', {'sample-captains': true}, leader, true],
    ['a member whom its host invited', {'sample-captains': true}, invited, true],
  ])('is open to %s: %p → %p', async (_, roleIds, userId, isOpen) => {
    add({roleIds})
    await call(leader, 'api-create', {eventId: 'event', type: 'eventInvites', userIds: [invited]})
    const range = {communityId: group, endTimestamp: Date.now() + 2 * HOUR}
    const {events} = Object(await fetch(userId, 'communityEvents', range))
    expect(events.some(({eventId}: EventRecord) => eventId === 'event')).toBe(isOpen)
    for (const path of ['events/v2/event', 'eventAttendance/v2/event']) {
      expect(isAllowed(world, 'read', toPath(path), personOf(userId))).toBe(isOpen)
    }
    expect(read(`communityEvents/${group}/event`)).toBeNull()
  })
})

it('loads full pages of past events even if many hidden ones are between them', async () => {
  const page = async (endTimestamp: number) =>
    Object(
      await fetch(member, 'communityEvents', {batchSize: 50, communityId: group, endTimestamp}),
    ).events
  const newest = await page(Date.now())
  expect(newest).toHaveLength(50)
  const oldest = newest[0].timestamp
  expect(newest.map(({timestamp}: EventRecord) => timestamp)).toEqual(
    newest.map(({timestamp}: EventRecord) => timestamp).toSorted((a: number, b: number) => a - b),
  )
  const older = await page(oldest)
  expect(older.at(-1)?.timestamp).toBe(oldest)
  expect(older.length).toBeLessThan(50)
})

it('lists pending events for each user, and updates their timestamp when the list changes', async () => {
  const types = async (userId: string) =>
    Object(
      await call(userId, 'events-fetchPendingCommunityEvents', {communityId: group}),
    ).pendingEvents.map(({type}: {type: string}) => type)
  expect(await types(leader)).toEqual(['collab', 'draft'])
  expect(await types(member)).toEqual([])
  const mark = () => read<number>(`communityProfiles/${group}/latestPendingEventTimestamp`) ?? 0
  const formerLeader = 'sample-neighbour-21'
  expect(await types(formerLeader)).toEqual(['collab', 'draft'])
  const beforeRoleChange = mark()
  setLeader(world.database, group, formerLeader, false)
  expect(await types(formerLeader)).toEqual([])
  expect(mark()).toBeGreaterThan(beforeRoleChange)
  const before = mark()
  await call(leader, 'api-remove', {eventId: 'sample-draft', type: 'event'})
  expect(await types(leader)).toEqual(['collab'])
  expect(mark()).toBeGreaterThan(before)

  const own = async (userId: string) =>
    Object(await fetch(userId, 'standalonePendingEvents')).pendingEvents.map(
      ({event, type}: {event: EventRecord; type: string}) => [event.eventId, type],
    )
  expect(await own(visitor)).toEqual([['sample-personal', 'invite']])
  // Users who are invited to an event of their own group find it in the group's tab.
  add()
  for (const userId of [member, visitor]) {
    world.database.write({[`eventAttendance/v2/event/${userId}/going`]: 'invited'})
  }
  expect(await types(member)).toEqual(['invite'])
  expect(await own(member)).toEqual([])
  expect(await own(visitor)).toContainEqual(['event', 'invite'])
  for (const checkedIn of [true, false]) {
    const beforeCheckIn = mark()
    await call(leader, 'events-checkInAttendee', {checkedIn, eventId: 'event', userId: member})
    expect(await types(member)).toEqual(checkedIn ? [] : ['invite'])
    expect(mark()).toBeGreaterThan(beforeCheckIn)
  }
  const beforeCanceling = mark()
  add({canceled: true})
  expect(await types(member)).toEqual([])
  expect(mark()).toBeGreaterThan(beforeCanceling)
})

it('makes a user’s devices reload their events when a host registers, removes or checks them in', async () => {
  add()
  const mark = () => read<number>(`userSettings/${member}/latestPendingEventTimestamp`) ?? 0
  const marks = [mark()]
  for (const rsvpStatus of ['yes', '']) {
    await answer(member, {rsvpStatus}, leader)
    marks.push(mark())
  }
  for (const checkedIn of [true, false]) {
    await call(leader, 'events-checkInAttendee', {checkedIn, eventId: 'event', userId: member})
    marks.push(mark())
  }
  expect(new Set(marks).size).toBe(5)
})

it('removes notifications about a canceled event, except for people who were going', async () => {
  const event = {communityId: group, name: 'Swim', timestamp: Date.now() + HOUR}
  const eventId = await call<string>(leader, 'events-createEvent', {
    event: {...event, notificationMode: 'allMembers'},
  })
  const [coming, reading] = [member, 'sample-neighbour-02']
  await answer(coming, {eventId})
  const countOf = (userId: string) =>
    Object.keys(read(`unseenNews/${userId}/communityBottomNavBadges/${group}/events`) ?? {})
  const newsOf = (userId: string) => read(`inbox/notifications/${userId}/event_${eventId}/type`)
  expect(newsOf(reading)).toBe('Event_NewEvent')
  expect(countOf(reading)).toContain(eventId)
  await call(leader, 'api-update', {eventId, type: 'event', updates: {canceled: true}})
  expect([newsOf(reading), newsOf(coming)]).toEqual([null, 'Event_Canceled'])
  expect(countOf(reading)).not.toContain(eventId)
  expect(countOf(coming)).toContain(eventId)
  await call(leader, 'api-remove', {eventId, type: 'event'})
  expect(newsOf(coming)).toBe('Event_Canceled')
})

it('notifies members of a collaborating group with the settings and badges of their own group', () => {
  const garden = 'sample-garden'
  add({collaborators: {[group]: {status: 'accepted'}}, communityId: garden})
  const event = {...read<EventRecord>('events/v2/event'), eventId: 'event'}
  const notify = () =>
    notifyOfEvent(world, event, 'allMembers', {
      body: ['New', '新着'],
      senderId: leader,
      type: 'Event_NewEvent',
    })
  const readBadge = () =>
    read<number>(`inAppBadges/${member}/communityBottomNavBadges/${group}/events`)
  const settings = `userSettings/${member}/groupSettings/${group}/notificationSettings`
  world.database.write({[`${settings}/eventsNew/enabled`]: false})
  notify()
  expect(readBadge()).toBeNull()
  world.database.write({[settings]: null})
  notify()
  expect(readBadge()).toBe(1)
  expect(read(`inbox/notifications/${member}/event_event/deepLink`)).toBe(`/events/${group}/event`)
})

it('notifies members of two hosting groups through the one that they haven’t muted', async () => {
  joinGroup(world.database, 'sample-garden', member)
  add({collaborators: {'sample-garden': {status: 'accepted'}}})
  const muted = `userSettings/${member}/groupSettings/${group}/notificationSettings/eventsNew/enabled`
  world.database.write({[muted]: false})
  await answer(member)
  const updates = {notificationMode: 'rsvpedOnly', timestamp: Date.now() + WEEK}
  await call(leader, 'api-update', {eventId: 'event', type: 'event', updates})
  expect(printed.filter(line => /^Notice to Kenji .*New time/.test(line))).toHaveLength(1)
})

it('invites a member of a co-hosting group there, not in “My events”', async () => {
  const garden = 'sample-garden'
  for (const userId of [leader, visitor]) joinGroup(world.database, garden, userId)
  add({collaborators: {[garden]: {status: 'accepted'}}})
  await call(leader, 'events-sendEventUserInvites', {eventId: 'event', userIds: [visitor]})
  expect(read(`inAppBadges/${visitor}/communityBottomNavBadges/${garden}/events`)).toBe(1)
  expect(read(`inAppBadges/${visitor}/myEvents`)).toBeNull()
})

it('announces a deleted event to the devices of all hosting groups', async () => {
  add({collaborators: {'sample-garden': {status: 'accepted'}}})
  expect(read('communityEvents/sample-garden/event/eventName')).toBe('Event')
  await expect(call(member, 'api-remove', {eventId: 'event', type: 'event'})).rejects.toMatchObject(
    {code: 'permission-denied'},
  )
  await call(leader, 'api-remove', {eventId: 'event', type: 'event'})
  for (const groupId of [group, 'sample-garden']) {
    const deletions = Object.values(read<object>(`deletions/communityScoped/${groupId}`) ?? {})
    expect(deletions).toContainEqual(expect.objectContaining({eventId: 'event', type: 'EVENT'}))
    expect(read(`communityEvents/${groupId}/event`)).toBeNull()
  }
  expect(read('eventAttendance/v2/event')).toBeNull()
})

describe('check-in', () => {
  const checkIn = (userId: string, checkedIn: boolean, by = userId) =>
    call(by, 'events-checkInAttendee', {checkedIn, eventId: 'event', userId})

  it('opens 30 minutes before the start for attendees, and is always open for hosts', async () => {
    add({timestamp: Date.now() + HOUR})
    await answer(member)
    await expect(checkIn(member, true)).rejects.toMatchObject({code: 'failed-precondition'})
    await checkIn(member, true, leader)
    expect(answerOf(member)).toMatchObject({checkedIn: true})
  })

  it('is left to the hosts for people on the waitlist', async () => {
    add({attendanceCapacity: 0, timestamp: Date.now()})
    await answer(member)
    await expect(checkIn(member, true)).rejects.toMatchObject({code: 'failed-precondition'})
    await checkIn(member, true, leader)
    expect(answerOf(member)?.checkedIn).toBe(true)
  })

  it('registers people who come without an RSVP, and celebrates their first event', async () => {
    joinGroup(world.database, group, visitor)
    add({timestamp: Date.now()})
    await checkIn(visitor, true, leader)
    expect(answerOf(visitor)).toMatchObject({checkedIn: true, going: 'yes'})
    const milestones = `userSettings/${visitor}/groupSettings/${group}/checkInMilestoneByVariant`
    expect(read(`${milestones}/firstCheckIn`)).toMatchObject({eventId: 'event'})
    const readUpdates = () => Object.values(read<object>('chatUpdates/event') ?? {})
    postMilestones(world.database, Date.now() + HOUR)
    expect(readUpdates()).toEqual([])
    postMilestones(world.database, Date.now() + 4 * HOUR)
    postMilestones(world.database, Date.now() + 5 * HOUR)
    const reached = {checkInCount: 1, userIds: {[visitor]: true}}
    expect(readUpdates()).toEqual([expect.objectContaining({updateMetadata: reached})])
    await checkIn(visitor, false, leader)
    expect(read(milestones)).toBeNull()
  })

  it('restores the former RSVP if a host has checked in the wrong person', async () => {
    add({canRegisterNotGoing: true, timestamp: Date.now()})
    const checkInAndOut = async () => {
      await checkIn(member, true, leader)
      await checkIn(member, false, leader)
      return answerOf(member)?.going
    }
    expect(await checkInAndOut()).toBeUndefined()
    await answer(member, {rsvpStatus: 'no'})
    expect(await checkInAndOut()).toBe('no')
    await answer(member)
    expect(await checkInAndOut()).toBe('yes')
  })

  it.each([
    ['ends when an event that has begun is postponed to the next day', -1, 24, undefined],
    ['ends when it is postponed after its start was delayed', 2, 24, undefined],
    ['stays when the start is delayed', -0.25, 2, true],
    ['stays when the time of a past event is corrected', -48, -24, true],
    ['stays when an event that is still ahead is moved', 10, 48, true],
    ['applies again when a wrong date is corrected', -1, [24, -0.5], true],
  ])('%s', async (_, start, movedTo, expected) => {
    const now = Date.now()
    add({registrationTypes: {party: {guestSettings: {max: 1}}}, timestamp: now + start * HOUR})
    await answer(member, {guests: {ann: {fullName: 'Ann'}}})
    await checkIn(member, true, leader)
    await call(leader, 'events-checkInAttendee', {
      checkedIn: true,
      eventId: 'event',
      guestId: 'ann',
      userId: member,
    })
    for (const hours of [movedTo].flat()) {
      const updates = {timestamp: now + hours * HOUR}
      await call(leader, 'api-update', {eventId: 'event', type: 'event', updates})
    }
    const {checkedIn, guests} = answerOf(member) ?? {}
    expect([checkedIn, guests?.ann?.checkedIn]).toEqual([expected, expected])
  })

  it('keeps users who came without a registration registered if it is undone on a new date', async () => {
    add({timestamp: Date.now()})
    await checkIn(member, true, leader)
    const updates = {timestamp: Date.now() + 24 * HOUR}
    await call(leader, 'api-update', {eventId: 'event', type: 'event', updates})
    await checkIn(member, true, leader)
    await checkIn(member, false, leader)
    expect(answerOf(member)?.going).toBe('yes')
  })

  it('removes people from the displayed waitlist, and hosts don’t count as attendees', async () => {
    joinGroup(world.database, group, visitor)
    const findComing = async () => {
      const page = await fetch(member, 'groupPage', {communityId: group})
      const {events} = page as {events: {id: string; rsvpCount: number}[]}
      return events.find(({id}) => id === 'event')?.rsvpCount
    }
    const party = {guestSettings: {max: 1}}
    add({attendanceCapacity: 2, isVisibleToPublic: true, registrationTypes: {party}})
    await answer(member, {guests: {ann: {fullName: 'Ann'}}})
    await answer(visitor, {}, leader)
    expect(await findComing()).toBe(2)
    await checkIn(visitor, true, leader)
    expect(await findComing()).toBe(3)
    await call(leader, 'events-exportAttendeeData', {eventId: 'event'})
    const table = printed.at(-1)
    expect(table).toContain('Going')
    expect(table).not.toContain('Waitlist')
    printed.length = 0
    add({attendanceCapacity: 3, isVisibleToPublic: true, registrationTypes: {party}})
    expect(printed.join()).not.toContain('You have a place now')
  })
})

it('repeats a weekly event once, at the same local time', () => {
  world.database.write({'events/v2': null})
  // 08:00 in New York, a few days before the clocks go back.
  const timestamp = Date.parse('2026-10-28T12:00:00Z')
  add({
    recurrenceInterval: 1,
    recurrenceUnits: 'weeks',
    timestamp,
    timestampEnd: timestamp + HOUR,
    timezone: 'America/New_York',
  })
  const runAt = (time: string) => repeatEndedEvents(world.database, Date.parse(time))
  const starts = () =>
    Object.values(read<Record<string, EventRecord>>('events/v2') ?? {})
      .map(event => new Date(event.timestamp ?? 0).toISOString())
      .toSorted()
  runAt('2026-10-28T12:59:00Z')
  expect(starts()).toHaveLength(1)
  runAt('2026-10-28T13:00:01Z')
  runAt('2026-10-28T13:00:02Z')
  expect(starts()).toEqual(['2026-10-28T12:00:00.000Z', '2026-11-04T13:00:00.000Z'])
  // If the host turns on the recurrence again for the ended event, the existing next occurrence is updated.
  saveEvent(world.database, 'event', {
    ...read<EventRecord>('events/v2/event'),
    recurrenceInterval: 2,
    recurrenceUnits: 'weeks',
  })
  runAt('2026-10-28T13:00:03Z')
  expect(starts()).toHaveLength(2)
  // The server was stopped for a month.
  runAt('2026-12-08T00:00:00Z')
  expect(starts().at(-1)).toBe('2026-12-16T13:00:00.000Z')
})

it('skips a canceled date when the host turns on the recurrence again', () => {
  world.database.write({'events/v2': null})
  const start = Date.now() - 4 * HOUR
  const weekly: EventRecord = {recurrenceInterval: 1, recurrenceUnits: 'weeks'}
  add({...weekly, timestamp: start, timezone: 'UTC'})
  repeatEndedEvents(world.database)
  const {event, ...next} = read<Record<string, EventRecord>>('events/v2') ?? {}
  const [canceledId = ''] = Object.keys(next)
  saveEvent(world.database, canceledId, {...next[canceledId], canceled: true})
  saveEvent(world.database, 'event', {...event, ...weekly})
  repeatEndedEvents(world.database)
  const {[canceledId]: canceled, ...others} = read<Record<string, EventRecord>>('events/v2') ?? {}
  const starts = Object.values(others).map(({timestamp}) => timestamp)
  expect(canceled?.timestamp).toBe(start + WEEK)
  expect(starts.toSorted()).toEqual([start, start + 2 * WEEK])
})

it.each([
  // In New York it begins at 18:00, in winter and in summer.
  ['of last summer', '2026-07-01T22:00Z', 2, '2026-12-16T23:00Z'],
  ['that would begin this minute', '2026-11-25T00:00Z', 1, '2026-12-16T00:00Z'],
  // Stepping through all weeks would exceed the test's timeout.
  ['of 8000 BC', '-008000-01-01T12:00Z', 1, '2026-12-12T12:00Z', 'UTC'],
])(
  'finds the next date of a recurring event %s',
  (_, start, recurrenceInterval, next, timezone = 'America/New_York') => {
    world.database.write({'events/v2': null})
    add({
      recurrenceInterval,
      recurrenceUnits: 'weeks',
      timestamp: Date.parse(start),
      timezone,
    })
    repeatEndedEvents(world.database, Date.parse('2026-12-09T00:00Z'))
    const starts = Object.values(read<Record<string, EventRecord>>('events/v2') ?? {}).map(
      ({timestamp = 0}) => timestamp,
    )
    expect(Math.max(...starts)).toBe(Date.parse(next))
  },
)

it.each([
  [
    'is closed to members without priority before its last day',
    30,
    {error: 'priority-access-required'},
  ],
  ['is open to all members on its last day', 20, {}],
])(
  'an occurrence whose priority access is as long as its interval %s',
  async (_, hours, expected) => {
    world.database.write({'events/v2': null})
    const timestamp = Date.now() + hours * HOUR - WEEK
    add({
      priorityAccess: {durationInDays: 7, enabled: true},
      recurrenceInterval: 1,
      recurrenceUnits: 'weeks',
      timestamp,
      timestampEnd: timestamp + HOUR,
      timezone: 'UTC',
    })
    repeatEndedEvents(world.database, timestamp + HOUR)
    const eventId = Object.keys(read<object>('events/v2') ?? {}).find(id => id !== 'event')
    expect(await answer(member, {eventId})).toEqual(expected)
  },
)

it.each([
  ['with all ticket types open, after all were closed', {one: true, other: true}, [false, false]],
  ['with the ticket types that were still open', {one: true, other: undefined}, [true, undefined]],
])('starts the registration for the next occurrence %s', (_, closed, expected) => {
  world.database.write({'events/v2': null})
  add({
    recurrenceInterval: 1,
    recurrenceUnits: 'weeks',
    registrationTypes: {
      one: {closed: closed.one, order: 1},
      other: {closed: closed.other, order: 2},
    },
    timestamp: Date.parse('2026-10-25T02:00:00Z'),
  })
  repeatEndedEvents(world.database, Date.parse('2026-10-25T10:00:01Z'))
  const {event: _former, ...next} = read<Record<string, EventRecord>>('events/v2') ?? {}
  const types = Object.values(next)[0]?.registrationTypes ?? {}
  expect([types.one?.closed, types.other?.closed]).toEqual(expected)
})

it('ends a weekly event at the same local time when clocks change during it', () => {
  world.database.write({'events/v2': null})
  add({
    recurrenceInterval: 1,
    recurrenceUnits: 'weeks',
    timestamp: Date.parse('2026-10-25T02:00:00Z'),
    timestampEnd: Date.parse('2026-10-25T10:00:00Z'),
    timezone: 'America/New_York',
  })
  repeatEndedEvents(world.database, Date.parse('2026-10-25T10:00:01Z'))
  const ends = Object.values(read<Record<string, EventRecord>>('events/v2') ?? {}).map(
    ({timestampEnd = 0}) => new Date(timestampEnd).toISOString(),
  )
  expect(ends.toSorted()).toEqual(['2026-10-25T10:00:00.000Z', '2026-11-01T11:00:00.000Z'])
})

it.each([
  ['starts in the hour that is skipped in spring', '07:30', '09:30'],
  ['starts and ends in that hour', '07:00', '07:20'],
  ['ends in that hour', '06:30', '07:30'],
])('keeps the original local times of a weekly event that %s', (_, start, end) => {
  world.database.write({'events/v2': null})
  // New York is at UTC-5, and from 14 March on at UTC-4: each local time is an hour earlier in UTC.
  add({
    recurrenceInterval: 1,
    recurrenceUnits: 'weeks',
    timestamp: Date.parse(`2027-03-07T${start}Z`),
    timestampEnd: Date.parse(`2027-03-07T${end}Z`),
    timezone: 'America/New_York',
  })
  for (const day of ['07', '14', '21']) {
    repeatEndedEvents(world.database, Date.parse(`2027-03-${day}T12:00Z`))
  }
  const summer = (time: string) => new Date(Date.parse(`2027-03-21T${time}Z`) - HOUR).toISOString()
  const times = Object.values(read<Record<string, EventRecord>>('events/v2') ?? {})
    .map(event =>
      [event.timestamp, event.timestampEnd].map(time => new Date(time ?? 0).toISOString()),
    )
    .toSorted()
  expect(times.slice(1, 3)).toEqual([
    [`2027-03-14T${start}:00.000Z`, `2027-03-14T${end}:00.000Z`],
    [summer(start), summer(end)],
  ])
})

it('repeats an event at the times that a host has given its last occurrence', () => {
  world.database.write({'events/v2': null})
  add({
    chosenTimes: {length: HOUR, start: '2027-03-07T02:30:00'},
    recurrenceInterval: 1,
    recurrenceUnits: 'weeks',
    // 04:00 in New York. The planned 02:30 was skipped that night, and had become 03:30.
    timestamp: Date.parse('2027-03-14T08:00Z'),
    timestampEnd: Date.parse('2027-03-14T09:00Z'),
    timezone: 'America/New_York',
  })
  repeatEndedEvents(world.database, Date.parse('2027-03-14T12:00Z'))
  const events = Object.values(read<Record<string, EventRecord>>('events/v2') ?? {})
  expect(Math.max(...events.map(({timestamp = 0}) => timestamp))).toBe(
    Date.parse('2027-03-21T08:00Z'),
  )
})

it.each([
  ['to Sunday', '2027-03-07T10:00-05:00', 1, '2027-03-13T10:00-05:00'],
  ['to Sunday, every other week', '2027-03-07T10:00-05:00', 2, '2027-03-20T10:00-04:00'],
  ['to the day before', '2027-03-05T18:00-05:00', 1, '2027-03-13T10:00-05:00'],
  ['past the next date', '2027-03-16T10:00-04:00', 1, '2027-03-20T10:00-04:00'],
  ['to the morning of the next date', '2027-03-13T06:00-05:00', 1, '2027-03-20T10:00-04:00'],
  ['to the evening before the next date', '2027-03-12T21:00-05:00', 1, '2027-03-13T10:00-05:00'],
  ['to the past', '2027-02-01T10:00-05:00', 1, '2027-03-13T10:00-05:00'],
])(
  'returns to the regular times and place after a host has moved one Saturday %s',
  (_, movedTo, recurrenceInterval, next) => {
    const timestamp = Date.parse('2027-03-06T10:00-05:00')
    const regularTimes = {
      timestamp,
      timestampEnd: timestamp + 2 * HOUR,
      timezone: 'America/New_York',
    }
    const chosenTimes = {length: 2 * HOUR, start: '2027-02-20T10:00:00'}
    // The first date of a series has no `chosenTimes`.
    for (const series of [{}, {chosenTimes}]) {
      world.database.write({'events/v2': null})
      const start = Date.parse(movedTo)
      add({
        ...series,
        location: 'Pier',
        locationData: {label: 'Pier'},
        recurrenceInterval,
        recurrenceUnits: 'weeks',
        regularPlace: {location: 'Hall'},
        regularTimes,
        timestamp: start,
        timestampEnd: start + HOUR,
        video: 'https://meet.example.com/1',
        timezone: 'America/Chicago',
      })
      repeatEndedEvents(world.database, start + HOUR)
      const {event: _moved, ...others} = read<Record<string, EventRecord>>('events/v2') ?? {}
      const [event] = Object.values(others)
      expect(event).toMatchObject({
        location: 'Hall',
        timestamp: Date.parse(next),
        timestampEnd: Date.parse(next) + 2 * HOUR,
        timezone: 'America/New_York',
      })
      for (const field of ['locationData', 'regularPlace', 'regularTimes', 'video']) {
        expect(event).not.toHaveProperty(field)
      }
    }
  },
)

it('updates names in attendee lists when users change theirs', () => {
  world.database.write({[`userSettings/${member}/fullName`]: 'Ken'})
  expect(read(`eventAttendance/v2/sample-now/${member}/fullName`)).toBe('Ken')
})

it('draws a milestone card only for users who have reached the milestone', async () => {
  const draw = async (userId: string) => {
    const payload = {eventId: 'event', type: 'CheckInMilestone', variant: 'firstCheckIn'}
    mockTexts = []
    await call(userId, 'api-create', {payload, type: 'generatedAsset'})
    return mockTexts
  }
  joinGroup(world.database, group, visitor)
  add({name: 'Run', timestamp: Date.now()})
  await expect(draw(visitor)).rejects.toMatchObject({code: 'not-found'})
  const request = {checkedIn: true, eventId: 'event', userId: visitor}
  await call(leader, 'events-checkInAttendee', request)
  expect(await draw(visitor)).toContain('Run')
})

it('draws a milestone card for members of a collaborating group, with that group’s name', async () => {
  const partner = 'sample-garden'
  joinGroup(world.database, partner, visitor)
  add({collaborators: {[partner]: {status: 'accepted'}}, timestamp: Date.now()})
  await call(leader, 'events-checkInAttendee', {checkedIn: true, eventId: 'event', userId: visitor})
  const payload = {eventId: 'event', type: 'CheckInMilestone', variant: 'firstCheckIn'}
  mockTexts = []
  await call(visitor, 'api-create', {payload, type: 'generatedAsset'})
  expect(mockTexts).toContain(read(`communityProfiles/${partner}/communityName`))
})

it.each([
  ['Call', '', /6:00\sPM EDT$/],
  ['通話', '', /18:00 GMT-4$/],
  ['Walk', 'Pier 3', /6:00\sPM$/],
])('names the time zone on flyers of online events: %s %s', async (name, location, time) => {
  const image = read<string>('events/v2/sample-now/image') ?? ''
  const timestamp = Date.parse('2027-06-08T18:00:00-04:00')
  add({image, location, name, timestamp, timezone: 'America/New_York'})
  mockTexts = []
  await call(leader, 'events-updateShareableImage', {eventId: 'event'})
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(mockTexts[1]).toMatch(time)
})
