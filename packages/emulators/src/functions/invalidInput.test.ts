import {isAllowed} from '../accessRules.ts'
import {toPath} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {openTestWorld, personOf} from '../testWorld.ts'

/** What no form of the app would send. */

const communityId = 'sample-runners'
const [leader, member, visitor] = ['sample-leader', 'sample-member', 'sample-visitor']

let {call, printed, world} = openTestWorld()
beforeEach(() => {
  ;({call, printed, world} = openTestWorld())
})

const mayWrite = (path: string, value: unknown) =>
  isAllowed(world, 'write', toPath(path), personOf(member), value)
const flood = Object.fromEntries(
  Array.from({length: 100}, (_, index) => [`q${index}`, {valueString: 'x'.repeat(9000)}]),
)

it.each([
  [
    'megabytes of answers',
    `memberFieldResponses/${communityId}/${member}`,
    flood,
    {q: {valueString: 'Tea'}},
  ],
  ['a text as a group', `userProfiles/${member}/groups/${communityId}`, 'x'.repeat(9000), true],
])('nobody’s profile takes %s', (_, path, excess, usual) =>
  expect([mayWrite(path, excess), mayWrite(path, usual)]).toEqual([false, true]),
)

it('a group that one doesn’t belong to stores no megabytes either', async () => {
  const customResponses = Object.fromEntries(
    Array.from({length: 120}, (_, index) => [`q${index}`, 'x'.repeat(1900)]),
  )
  const send = () =>
    call(visitor, 'members-savePrivateInfo', {communityId, responses: {customResponses}})
  await send()
  expect(world.database.read(`communityMemberPrivateInfo/${communityId}/${visitor}`)).toBeNull()
  // However much a group asks, nobody answers it with megabytes.
  const customQuestions = Object.fromEntries(
    Array.from({length: 120}, (_, index) => [`q${index}`, 'Tea?']),
  )
  world.database.write({
    [`communityProfiles/${communityId}/newMemberSettings`]: {customQuestions},
  })
  await expect(send()).rejects.toThrow('too many')
})

it('an answer is given again to the same question alone', async () => {
  const ask = (name: string, payload: object) => call(leader, name, {...payload, requestId: 'r1'})
  await ask('community-createCommunity', {name: 'Night owls'})
  const event = {communityId, name: 'Walk', timestamp: Date.now() + HOUR}
  const eventId = await ask('events-createEvent', {event, eventType: 'live'})
  expect(world.database.read(`events/v2/${String(eventId)}/name`)).toBe('Walk')
})

it('one member’s events ring the others’ phones, and fill their mail, thirty times a day at most', async () => {
  const event = {communityId, name: 'Walk', timestamp: Date.now() + HOUR}
  const eventId = await call<string>(leader, 'events-createEvent', {event, eventType: 'live'})
  for (let round = 0; round < 40; round += 1) {
    const updates = {name: `Walk ${round}`, notificationMode: 'allMembers'}
    await call(leader, 'api-update', {eventId, type: 'event', updates})
  }
  for (const way of ['Notice', 'E-mail']) {
    const told = printed.filter(line => line.startsWith(way) && line.includes('was changed'))
    expect(told).toHaveLength(30)
  }
  expect(world.database.read(`events/v2/${eventId}/name`)).toBe('Walk 39')
})

it.each([
  [
    'events that were drafts',
    async (name: string) => {
      const event = {communityId, name, timestamp: Date.now() + HOUR}
      const eventId = await call(leader, 'events-createEvent', {event, eventType: 'draft'})
      const notificationMode = 'allMembers'
      await call(leader, 'events-publishEventFromDraft', {eventId, notificationMode})
    },
  ],
  ['topics', (title: string) => call(leader, 'threads-createTopic', {communityId, title})],
  [
    'benefits',
    (name: string) => call(leader, 'api-create', {benefit: {communityId, name}, type: 'benefit'}),
  ],
])('nor do %s ring more often', async (_, create) => {
  for (let round = 0; round < 31; round += 1) await create(`Number ${round}`)
  const heard = (round: number) => printed.some(line => new RegExp(`Number ${round}\\b`).test(line))
  expect([heard(29), heard(30)]).toEqual([true, false])
})

it('a picture comes as an address: everybody would load its megabytes', async () => {
  const url = `data:image/png;base64,${'A'.repeat(1_000_000)}`
  const add = {a: {order: 1, url}}
  const message = {content: 'Look', media: {a: {url}}, ownerId: member}
  const threadId = 'sample-saturdays'
  await expect(
    call(member, 'user-updateUserSettings', {profilePhotoCommands: {add}}),
  ).rejects.toThrow('url')
  await expect(
    call(member, 'threads-sendNewMessage', {message, messageId: 'm', threadId}),
  ).rejects.toThrow('url')
})

it.each(['login', 'support', 'admin'])('no group’s link is called %s', async vanityUrl => {
  const communityProfile = {vanityUrl}
  expect(
    await call(leader, 'community-updateCommunityProfile', {communityId, communityProfile}),
  ).toEqual({statusCode: 'vanity-url-already-exists'})
})

it('a private chat tells a stranger nothing, and seats no "toString"', async () => {
  const {threadId} = await call<{threadId: string}>(leader, 'chat-createNewChat', {
    userIds: [member, 'sample-neighbour-02'],
  })
  expect(await call(visitor, 'threads-fetchThreadInfo', {threadId})).toEqual({
    hasPermission: false,
    threadType: '',
  })
  await call(leader, 'chat-updateChat', {addedUserIds: ['toString'], threadId})
  const seated = Object.keys(world.database.read<object>(`chatMembers/${threadId}/members`) ?? {})
  expect(seated).toHaveLength(3)
})

it('floods nobody whose address a member has given as their own', async () => {
  const announce = async (round: number) => {
    const message = {content: `Round ${round}`, flags: {announce: true}, ownerId: leader}
    const data = {message, messageId: `m${round}`, threadId: 'sample-weekly'}
    await call(leader, 'chat-sendNewMessage', data)
    const [, count] = printed.findLast(line => line.startsWith('E-mail'))?.match(/to (\d+)/) ?? []
    return Number(count)
  }
  for (const userId of [member, 'sample-neighbour-02']) {
    await call(userId, 'events-updateOneRsvp', {
      eventId: 'sample-weekly',
      rsvpStatus: 'yes',
      userId,
    })
  }
  await call('sample-neighbour-02', 'user-updateUserSettings', {
    settings: {email: 'somebody.else@example.com'},
  })
  const first = await announce(0)
  for (let round = 1; round < 10; round += 1) await announce(round)
  expect(await announce(10)).toBe(first - 1)
})

/** Turned into a text or a number, it throws. */
const odd = {toString: 1}

it.each([
  ['a record as a phone number', 'contacts-contactsUpdated', {contacts: [{phoneNumbers: [odd]}]}],
  ['a record as an address', 'invites-sendEmailInvites', {communityId, emails: [odd]}],
  [
    'a record as a month',
    'api-update',
    {communityId, memberSinceMonth: odd, type: 'communityMember'},
  ],
])('%s is no fault of the back end', async (_, name, payload) => {
  const answer = call(leader, name, {installationId: 'phone', ...payload})
  expect(await answer.catch(({code}) => code)).not.toBe('internal')
})

it('no event is in a time zone that there isn’t', async () => {
  const event = {name: 'Walk', timestamp: Date.now() + HOUR, timezone: 'Mars/Olympus'}
  await expect(
    call(leader, 'events-createEvent', {event, eventType: 'live'}),
  ).rejects.toMatchObject({
    code: 'invalid-argument',
  })
})
