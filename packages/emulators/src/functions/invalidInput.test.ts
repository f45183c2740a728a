import {isAllowed} from '../accessRules.ts'
import {toPath} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {neighbours} from '../samples/samplePeople.ts'
import {openTestWorld, personOf} from '../testWorld.ts'

/** Input that the app's forms never send. */

const communityId = 'sample-runners'
const [leader, member, visitor] = ['sample-leader', 'sample-member', 'sample-visitor']

let {call, printed, world} = openTestWorld()
beforeEach(() => {
  ;({call, printed, world} = openTestWorld())
})

const mayWrite = (path: string, value: unknown) =>
  isAllowed(world, 'write', toPath(path), personOf(member), value)
const hugeAnswers = Object.fromEntries(
  Array.from({length: 100}, (_, index) => [`q${index}`, {valueString: 'x'.repeat(9000)}]),
)

it.each([
  [
    'megabytes of answers',
    `memberFieldResponses/${communityId}/${member}`,
    hugeAnswers,
    {q: {valueString: 'Tea'}},
  ],
  ['a string as a group', `userProfiles/${member}/groups/${communityId}`, 'x'.repeat(9000), true],
])('rejects %s in a profile', (_, path, invalidValue, validValue) =>
  expect([mayWrite(path, invalidValue), mayWrite(path, validValue)]).toEqual([false, true]),
)

it('rejects megabytes of answers from a non-member', async () => {
  const customResponses = Object.fromEntries(
    Array.from({length: 120}, (_, index) => [`q${index}`, 'x'.repeat(1900)]),
  )
  const send = () =>
    call(visitor, 'members-savePrivateInfo', {communityId, responses: {customResponses}})
  await send()
  expect(world.database.read(`communityMemberPrivateInfo/${communityId}/${visitor}`)).toBeNull()
  // The limit also applies if the group asks this many questions.
  const customQuestions = Object.fromEntries(
    Array.from({length: 120}, (_, index) => [`q${index}`, 'Tea?']),
  )
  world.database.write({
    [`communityProfiles/${communityId}/newMemberSettings`]: {customQuestions},
  })
  await expect(send()).rejects.toThrow('too many')
})

it('returns a stored response only to the same callable', async () => {
  const callWithSameId = (name: string, payload: object) =>
    call(leader, name, {...payload, requestId: 'r1'})
  await callWithSameId('community-createCommunity', {name: 'Night owls'})
  const event = {communityId, name: 'Walk', timestamp: Date.now() + HOUR}
  const eventId = await callWithSameId('events-createEvent', {event, eventType: 'live'})
  expect(world.database.read(`events/v2/${String(eventId)}/name`)).toBe('Walk')
})

it('limits a member’s event notifications and e-mails to thirty a day', async () => {
  const event = {communityId, name: 'Walk', timestamp: Date.now() + HOUR}
  const eventId = await call<string>(leader, 'events-createEvent', {event, eventType: 'live'})
  for (let round = 0; round < 40; round += 1) {
    const updates = {name: `Walk ${round}`, notificationMode: 'allMembers'}
    await call(leader, 'api-update', {eventId, type: 'event', updates})
  }
  for (const channel of ['Notice', 'E-mail']) {
    const notifications = printed.filter(
      line => line.startsWith(channel) && line.includes('was changed'),
    )
    expect(notifications).toHaveLength(30)
  }
  expect(world.database.read(`events/v2/${eventId}/name`)).toBe('Walk 39')
})

it.each([
  [
    'published drafts',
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
])('notifies members of at most thirty new %s a day', async (_, create) => {
  for (let round = 0; round < 31; round += 1) await create(`Number ${round}`)
  const isAnnounced = (round: number) =>
    printed.some(line => new RegExp(`Number ${round}\\b`).test(line))
  expect([isAnnounced(29), isAnnounced(30)]).toEqual([true, false])
})

it('rejects pictures that are embedded as data URLs', async () => {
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

it.each(['login', 'support', 'admin'])('reserves the group link “%s”', async vanityUrl => {
  const communityProfile = {vanityUrl}
  expect(
    await call(leader, 'community-updateCommunityProfile', {communityId, communityProfile}),
  ).toEqual({statusCode: 'vanity-url-already-exists'})
})

it('hides a private chat from non-members, and ignores the id “toString”', async () => {
  const {threadId} = await call<{threadId: string}>(leader, 'chat-createNewChat', {
    userIds: [member, 'sample-neighbour-02'],
  })
  expect(await call(visitor, 'threads-fetchThreadInfo', {threadId})).toEqual({
    hasPermission: false,
    threadType: '',
  })
  await call(leader, 'chat-updateChat', {addedUserIds: ['toString'], threadId})
  const participants = Object.keys(
    world.database.read<object>(`chatMembers/${threadId}/members`) ?? {},
  )
  expect(participants).toHaveLength(3)
})

it('limits e-mails to an unconfirmed address', async () => {
  const announce = async (round: number) => {
    const message = {content: `Round ${round}`, flags: {announce: true}, ownerId: leader}
    const data = {message, messageId: `m${round}`, threadId: 'sample-weekly'}
    await call(leader, 'chat-sendNewMessage', data)
    const [, count] = printed.findLast(line => line.startsWith('E-mail'))?.match(/to (\d+)/) ?? []
    return Number(count)
  }
  // All other attendees have no address.
  for (const id of neighbours(1, 40)) world.database.write({[`userSettings/${id}/email`]: null})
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

/** Throws when it is converted to a string or a number. */
const brokenValue = {toString: 1}

it.each([
  [
    'an object as a phone number',
    'contacts-contactsUpdated',
    {contacts: [{phoneNumbers: [brokenValue]}]},
  ],
  [
    'an object as an e-mail address',
    'invites-sendEmailInvites',
    {communityId, emails: [brokenValue]},
  ],
  [
    'an object as a month',
    'api-update',
    {communityId, memberSinceMonth: brokenValue, type: 'communityMember'},
  ],
])('rejects %s without an internal error', async (_, name, payload) => {
  const answer = call(leader, name, {installationId: 'phone', ...payload})
  expect(await answer.catch(({code}) => code)).not.toBe('internal')
})

it('rejects an event with an unknown time zone', async () => {
  const event = {name: 'Walk', timestamp: Date.now() + HOUR, timezone: 'Mars/Olympus'}
  await expect(
    call(leader, 'events-createEvent', {event, eventType: 'live'}),
  ).rejects.toMatchObject({
    code: 'invalid-argument',
  })
})
