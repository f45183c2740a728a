import {DAY, HOUR} from '../../durations.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {openTestWorld} from '../../testWorld.ts'

const group = 'sample-runners'
const garden = 'sample-garden'
const [leader, member] = ['sample-leader', 'sample-member']

let {call, printed, world} = openTestWorld()
beforeEach(() => {
  ;({call, printed, world} = openTestWorld())
})
const read = <T>(path: string) => world.database.read<T>(path)
const times = {timestamp: 1_900_000_000_000, timestampEnd: 1_900_000_600_000}

const create = async (event: EventRecord = {}, options: object = {}) => {
  const fields = {
    communityId: group,
    hostUserIds: {[leader]: true},
    name: 'Run',
    ...times,
    ...event,
  }
  const payload = {event: fields, eventType: 'live', isDraft: false, ...options}
  return String(await call(leader, 'events-createEvent', payload))
}
const change = (eventId: string, updates: object) =>
  call(leader, 'api-update', {eventId, type: 'event', updates})

it('creates one event from two attempts, with the latest values', async () => {
  const requestId = 'form'
  const options = {notificationMode: 'allMembers'}
  const first = await create({...options, name: 'Rum'}, {eventType: 'draft', requestId})
  expect(read<EventRecord>(`events/v2/${first}`)).toMatchObject({isDraft: true, name: 'Rum'})
  const retriedId = await create(options, {requestId})
  const notificationCount = printed.filter(line => line.includes('New event by')).length
  const last = await create({...options, name: 'Slow run'}, {requestId})
  expect(new Set([first, retriedId, last]).size).toBe(1)
  expect(read<EventRecord>(`events/v2/${first}`)).toMatchObject({name: 'Slow run'})
  expect(read(`events/v2/${first}/isDraft`)).toBeNull()
  expect(read(`communityDraftEvents/${group}`)).not.toHaveProperty(first)
  expect(notificationCount).toBeGreaterThan(0)
  expect(printed.filter(line => line.includes('New event by'))).toHaveLength(notificationCount)
})

it('notifies once about a change that is sent repeatedly, and stores the latest values', async () => {
  const eventId = await create()
  world.database.write({[`eventAttendance/v2/${eventId}/${member}`]: {going: 'yes'}})
  const updates = {name: 'Slow run', notificationMode: 'allMembers'}
  const payload = {eventId, requestId: 'save', type: 'event', updates}
  await call(leader, 'api-update', payload)
  await call(leader, 'api-update', {...payload, updates: {...updates, name: 'Fun run'}})
  expect(read(`events/v2/${eventId}/name`)).toBe('Fun run')
  const notifications = printed.filter(line => line.includes('This event was changed'))
  expect(notifications.map(line => line.split(' ')[0])).toEqual(['E-mail', 'Notice'])
})

it.each([
  ['about a new event that is over', null, -2, false],
  ['about a new event that has started', null, -0.5, true],
  ['about a change to an event that is over', -2, -3, false],
  ['about an upcoming event that is moved to the past', 24, -24, true],
])('notifies members %s only if it is relevant', async (_, before, hours, isNotified) => {
  const at = (hour: number) => {
    const timestamp = Date.now() + hour * HOUR
    return {notificationMode: 'allMembers', timestamp, timestampEnd: timestamp + HOUR}
  }
  if (before === null) await create(at(hours))
  else {
    const eventId = await create({...at(before), notificationMode: ''})
    await change(eventId, at(hours))
  }
  expect(/New event by|New time/.test(printed.join())).toBe(isNotified)
})

it('announces an event that was published with a past date when it gets a future one', async () => {
  const on = (day: number) => {
    const timestamp = Date.now() + day * DAY
    return {notificationMode: 'allMembers', timestamp, timestampEnd: timestamp + HOUR}
  }
  const takeNotifications = () => printed.splice(0).join()
  const eventId = await create({...on(-1), hostUserIds: {[leader]: true, [member]: true}})
  takeNotifications()
  await change(eventId, on(1))
  const notifications = takeNotifications()
  expect(notifications).toMatch('made you a host')
  expect(notifications).toMatch('New event by')
  await change(eventId, {name: 'Slow run', notificationMode: 'allMembers'})
  expect(takeNotifications()).toMatch('was changed')
  // A mistyped year.
  await change(eventId, on(-364))
  takeNotifications()
  await change(eventId, on(1))
  expect(takeNotifications()).toMatch('New time')
})

it('notifies attendees of a new time after the leader’s daily limit of notifications', async () => {
  const eventId = await create()
  await call(member, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: member})
  world.rateLimiter.consume('groupNews', leader, 30)
  const move = async (hours: number) => {
    const [timestamp, timestampEnd] = [times.timestamp, times.timestampEnd].map(
      time => time + hours * HOUR,
    )
    printed.splice(0)
    await change(eventId, {notificationMode: 'allMembers', timestamp, timestampEnd})
    return printed.filter(line => line.startsWith('Notice'))
  }
  expect(await move(1)).toEqual([expect.stringContaining('New time')])
  await call(leader, 'events-updateOneRsvp', {eventId, rsvpStatus: '', userId: member})
  expect(printed.join()).toContain('You are no longer registered')
})

it('keeps a co-host’s changes when a form is edited after a lost response', async () => {
  const eventId = await create()
  const updates = {location: 'Pier', name: 'Slow run'}
  const payload = {asRead: {name: 'Run'}, eventId, requestId: 'save', type: 'event', updates}
  const retryWithName = (name: string, read = 'Run') =>
    call(leader, 'api-update', {...payload, asRead: {name: read}, updates: {...updates, name}})
  await call(leader, 'api-update', payload)
  await change(eventId, {location: 'Park'})
  await retryWithName('Fun run')
  await retryWithName('Long run')
  expect(read(`events/v2/${eventId}`)).toMatchObject({location: 'Park', name: 'Long run'})
  await change(eventId, {name: 'Night run'})
  await expect(retryWithName('Hill run')).rejects.toMatchObject({
    details: {reason: 'changed-meanwhile'},
  })
  await retryWithName('Hill run', 'Night run')
  expect(read(`events/v2/${eventId}/name`)).toBe('Hill run')
})

describe('the regular times of a recurring event', () => {
  const weekly = {recurrenceInterval: 1, recurrenceUnits: 'weeks'} as const
  const regularTimes = {...times, timezone: 'Asia/Tokyo'}
  const at = (days: number) => ({
    timestamp: times.timestamp + days * DAY,
    timestampEnd: times.timestampEnd + days * DAY,
  })

  it.each([
    ['stay when only this date is moved again', {...at(2), regularTimes}, regularTimes],
    ['stay when something else is changed', {name: 'Fun run'}, regularTimes],
    ['are removed when the following dates move too', {...at(2), regularTimes: null}, null],
    ['are removed when an older app changes the times', at(2), null],
    ['are removed when the event no longer repeats', {recurrenceInterval: null}, null],
  ])('%s', async (_, updates, expected) => {
    const eventId = await create({...weekly, timezone: 'Asia/Tokyo'})
    await change(eventId, {...at(1), regularTimes})
    await change(eventId, updates)
    expect(read(`events/v2/${eventId}/regularTimes`)).toEqual(expected)
  })

  it.each([
    [regularTimes, null],
    [null, regularTimes],
  ])('follow the host’s last choice after a lost response', async (first, last) => {
    const eventId = await create({...weekly, timezone: 'Asia/Tokyo'})
    const save = (choice: object | null) => {
      const updates = {...at(1), regularTimes: choice}
      const payload = {asRead: times, eventId, requestId: 'save', type: 'event', updates}
      return call(leader, 'api-update', payload)
    }
    await save(first)
    await save(last)
    expect(read(`events/v2/${eventId}`)).toMatchObject(at(1))
    expect(read(`events/v2/${eventId}/regularTimes`)).toEqual(last)
  })

  it('are removed with the regular place when the event no longer repeats', async () => {
    const eventId = await create(weekly)
    await change(eventId, {location: 'Pier', regularPlace: {location: 'Hall'}})
    await change(eventId, {recurrenceInterval: null})
    expect(read(`events/v2/${eventId}/regularPlace`)).toBeNull()
  })
})

it('rejects changes, invitations and co-hosts after an event is canceled', async () => {
  const eventId = await create({collaborators: {[garden]: {createdBy: leader, status: 'new'}}})
  const payload = {emails: ['ada@example.com'], eventId}
  await call(leader, 'events-sendEventInviteEmails', {...payload, emails: ['ben@example.com']})
  await change(eventId, {canceled: true})
  const refusal = {details: {reason: 'event-canceled'}}
  const edit = change(eventId, {name: 'Fun run', notificationMode: 'allMembers'})
  await expect(edit).rejects.toMatchObject(refusal)
  const invitation = call(leader, 'events-sendEventInviteEmails', payload)
  await expect(invitation).rejects.toMatchObject(refusal)
  const acceptance = call(leader, 'events-collabAcceptInvite', {communityId: garden, eventId})
  await expect(acceptance).rejects.toMatchObject(refusal)
  expect(printed.join()).not.toMatch(/This event was changed|ada@/)
})

it('saves edits to a draft that another host has published in the meantime', async () => {
  const eventId = await create({}, {eventType: 'draft'})
  await call(leader, 'events-publishEventFromDraft', {eventId})
  await create({eventId, name: 'Fun run'}, {isDraft: true})
  expect(read(`events/v2/${eventId}/name`)).toBe('Fun run')
})

it('keeps an old price below today’s minimum, and rejects a new one', async () => {
  const eventId = await create()
  world.database.write({[`events/v2/${eventId}/priceInCents`]: 100})
  await change(eventId, {name: 'Fun run'})
  expect(read(`events/v2/${eventId}/name`)).toBe('Fun run')
  await expect(change(eventId, {priceInCents: 200})).rejects.toMatchObject({
    code: 'failed-precondition',
  })
})

it.each([
  ['an object as its notes', {notes: {en: 'Bring water'}}, 'invalid-argument'],
  ['a string as its time', {timestamp: 'tomorrow'}, 'invalid-argument'],
  ['a time after the year 9999', {timestamp: 8.64e15}, 'invalid-argument'],
  ['a fractional recurrence interval', {recurrenceInterval: 0.5}, 'invalid-argument'],
  ['a negative capacity', {attendanceCapacity: -1}, 'invalid-argument'],
  ['a billing day long after it', {billingCutoffHours: -1e12}, 'invalid-argument'],
  ['a negative price', {registrationTypes: {a: {priceInCents: -500}}}, 'invalid-argument'],
  ['an unknown field', {dressCode: 'red'}, 'invalid-argument'],
  ['no time', {timestamp: null}, 'failed-precondition'],
])('doesn’t publish an event with %s', async (_, fields, code) => {
  await expect(create(fields as unknown as EventRecord)).rejects.toMatchObject({code})
})

it('accepts recent past events, and rejects new ones from more than a year ago', async () => {
  const ago = (days: number) => {
    const timestamp = Date.now() - days * DAY
    return {timestamp, timestampEnd: timestamp + HOUR}
  }
  const isRefused = {details: {reason: 'long-over'}}
  const eventId = await create(ago(2))
  await expect(create(ago(500))).rejects.toMatchObject(isRefused)
  await expect(change(eventId, ago(500))).rejects.toMatchObject(isRefused)
  world.database.write({
    [`events/v2/${eventId}`]: {...read<EventRecord>(`events/v2/${eventId}`), ...ago(500)},
  })
  await change(eventId, {...ago(501), name: 'Fun run'})
  expect(read(`events/v2/${eventId}/name`)).toBe('Fun run')
})

it('rejects unknown currencies', async () => {
  const sell = (currency: string, ticket?: string) =>
    create({
      communityId: 'sample-choir',
      currency,
      registrationTypes: {a: {currency: ticket, priceInCents: 1000}},
    })
  await sell('eur')
  await expect(sell('abcd')).rejects.toThrow('currency')
  await expect(sell('eur', 'abcd')).rejects.toThrow('currency')
})

it('compares each ticket’s price with the minimum in its own currency', async () => {
  const sell = (priceInCents: number) =>
    create({
      communityId: 'sample-choir',
      currency: 'mxn',
      registrationTypes: {
        new: {currency: 'usd', priceInCents},
        old: {currency: 'mxn', priceInCents: 20_000},
      },
    })
  await sell(1000)
  await expect(sell(200)).rejects.toThrow('price')
})

it('rejects hosts of a personal event whom its owner can’t message', async () => {
  const plan = (hostId: string) =>
    call(leader, 'events-createEvent', {
      event: {hostUserIds: {[hostId]: true, [leader]: true}, name: 'Picnic', ...times},
      eventType: 'live',
    })
  await plan(member)
  await expect(plan('sample-visitor')).rejects.toMatchObject({code: 'failed-precondition'})
})

it('requires the permission to create events when a draft is published', async () => {
  const plan = {communityId: group, name: 'Run', ...times}
  const createDraft = async () =>
    String(await call(member, 'events-createEvent', {event: plan, eventType: 'draft'}))
  const [first, second] = [await createDraft(), await createDraft()]
  const permissions = {communityId: group, type: 'rolePermissions'}
  const roles = Object.values(
    read<Record<string, {id: string; roleType: string}>>(`communityRoles/${group}`)!,
  )
  const admins = roles.filter(({roleType}) => roleType === 'admin').map(({id}) => id)
  const restriction = {eventsCreateRoleIds: admins, eventsWriteRoleIds: admins}
  await call(leader, 'api-update', {...permissions, ...restriction})
  const refusal = {code: 'permission-denied'}
  const publish = (userId: string, eventId: string) =>
    call(userId, 'events-publishEventFromDraft', {eventId})
  await expect(publish(member, first)).rejects.toMatchObject(refusal)
  const event = {...plan, eventId: first}
  const publication = call(member, 'events-createEvent', {event, isDraft: true})
  await expect(publication).rejects.toMatchObject(refusal)
  await expect(publish(leader, first)).resolves.toBe(first)
  await call(leader, 'api-update', permissions)
  await expect(publish(member, second)).resolves.toBe(second)
})

it('doesn’t publish a draft without a name', async () => {
  const eventId = await create({name: ''}, {eventType: 'draft'})
  await expect(call(leader, 'events-publishEventFromDraft', {eventId})).rejects.toMatchObject({
    code: 'failed-precondition',
  })
})

it('returns the reason if an event with a price has no payout account', async () => {
  const eventId = await create({priceInCents: 1500}, {eventType: 'draft'})
  await expect(call(leader, 'events-publishEventFromDraft', {eventId})).rejects.toMatchObject({
    details: {reason: 'no-payout-account'},
  })
})

it('doesn’t let hosts edit an event after they leave the group', async () => {
  const eventId = await create({hostUserIds: {[member]: true}})
  const rename = () => call(member, 'api-update', {eventId, type: 'event', updates: {name: 'Mine'}})
  await rename()
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  await expect(rename()).rejects.toMatchObject({code: 'permission-denied'})
})

it('invites co-hosting groups on publication, and stores which ones accepted', async () => {
  const collaborators = {[garden]: {createdBy: leader, status: 'new'}}
  const eventId = await create({collaborators}, {eventType: 'draft'})
  expect(read(`communityCollabInvites/${garden}/${eventId}`)).toBeNull()
  await call(leader, 'events-publishEventFromDraft', {communityId: group, eventId})
  expect(read(`communityCollabInvites/${garden}/${eventId}`)).toBe(true)
  await call(leader, 'events-collabAcceptInvite', {communityId: garden, eventId})
  expect(read(`eventCollabSettings/${group}`)).toHaveProperty(garden)
  expect(read(`eventCollabSettings/${garden}`)).toHaveProperty(group)
  // A later update neither invites a group again nor removes one.
  await change(eventId, {collaborators})
  expect(read(`events/v2/${eventId}/collaborators/${garden}/status`)).toBe('accepted')
  // Other groups accept a single date, so the event can't repeat.
  await change(eventId, {recurrenceInterval: 1, recurrenceUnits: 'weeks'})
  expect(read(`events/v2/${eventId}/recurrenceInterval`)).toBeNull()
})

it('doesn’t invite a group that became inactive after a draft named it', async () => {
  const collaborators = {[garden]: {createdBy: leader, status: 'new'}}
  const eventId = await create({collaborators}, {eventType: 'draft'})
  world.database.write({[`communityProfiles/${garden}/leadUserIds`]: null})
  const publish = () => call(leader, 'events-publishEventFromDraft', {communityId: group, eventId})
  await expect(publish()).rejects.toMatchObject({details: {reason: 'partner-resting'}})
  await change(eventId, {collaborators: null})
  await publish()
})

it('requires the permission to create events', async () => {
  await expect(
    call(member, 'events-createEvent', {
      event: {communityId: garden, name: 'Party', ...times},
      eventType: 'live',
    }),
  ).rejects.toMatchObject({code: 'permission-denied'})
})

it('rejects co-hosting groups for an event that is limited to roles', async () => {
  const [roleId = ''] = Object.keys(read<object>(`communityRoles/${group}`) ?? {})
  const [roleIds, collaborators] = [{[roleId]: true}, {[garden]: {}}]
  await expect(change(await create({roleIds}), {collaborators})).rejects.toThrow('certain roles')
  await expect(change(await create({collaborators}), {roleIds})).rejects.toThrow('certain roles')
  const eventId = await create({collaborators})
  await change(eventId, {collaborators: null, roleIds})
  expect(read(`events/v2/${eventId}/roleIds`)).toEqual(roleIds)
})

it('reveals only that an event is private', async () => {
  const eventId = await create({name: 'Surprise', roleIds: {'sample-captains': true}})
  const draft = await create({}, {eventType: 'draft'})
  const fetchEvent = (id: string) =>
    call('sample-visitor', 'api-fetch', {eventId: id, type: 'event'}).catch(
      (error: unknown) => JSON.parse(JSON.stringify(error)) as unknown,
    )
  const notFound = {message: 'There is no such event', status: 'NOT_FOUND'}
  expect(await fetchEvent(eventId)).toEqual({...notFound, details: {reason: 'private-event'}})
  expect([await fetchEvent(draft), await fetchEvent('nothing')]).toEqual([notFound, notFound])
})

it('removes hosts from a duplicated event who have left the group', async () => {
  const timestamp = Date.now() - DAY
  const event = {
    hostUserIds: {[leader]: true, [member]: true},
    timestamp,
    timestampEnd: timestamp + HOUR,
  }
  const duplicateFromEventId = await create(event)
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  const eventId = await create({duplicateFromEventId, hostUserIds: event.hostUserIds})
  expect(read(`events/v2/${eventId}/hostUserIds`)).toEqual({[leader]: true})
})
