import {setTimeout as wait} from 'node:timers/promises'
import {isAllowed} from '../../accessRules.ts'
import {toPath} from '../../database/Database.ts'
import {DAY, HOUR} from '../../durations.ts'
import {sendDigest, sendDueDigests} from '../../mailing/weeklyDigest.ts'
import {leaveGroup, setLeader} from '../../records/groupMembers.ts'
import {startOnFreePorts} from '../../startOnFreePorts.ts'
import {openTestWorld, personOf} from '../../testWorld.ts'
import {samplePeople} from '../../samples/samplePeople.ts'
import {runFunction} from '../functionsServer.ts'

const {leader, member, visitor} = samplePeople
const group = 'sample-runners'
const answers = `memberFieldResponses/${group}`
const questions = `memberFieldSpecs/${group}`

describe('questions to members', () => {
  const {world} = openTestWorld()
  const {database} = world
  beforeEach(() =>
    database.write({
      [`${answers}/${leader.userId}/sun/valueString`]: 'Sun',
      [`${answers}/${member.userId}/sun/valueString`]: 'Rain',
      [`${questions}/rest`]: {prompt: 'Rest days?'},
      [`${questions}/sun`]: {prompt: 'Sun or rain?'},
    }),
  )

  it.each([
    ['a new text of an answered question', 'sun/prompt', 'Do you snore?', false],
    ['a replacement of an answered question', 'sun', {prompt: 'Do you snore?'}, false],
    ['the same text', 'sun/prompt', 'Sun or rain?', true],
    ['the deletion of a question', 'sun/deleted', true, true],
    ['a new text of an unanswered question', 'rest/prompt', 'Rest weeks?', true],
    ['a new question', 'new', {prompt: 'Why?'}, true],
  ])('checks whether leaders can write %s (%s)', (_, path, value, expected) => {
    const write = (userId: string) =>
      isAllowed(world, 'write', toPath(`${questions}/${path}`), personOf(userId), value)
    expect([write(leader.userId), write(member.userId)]).toEqual([expected, false])
  })

  it('deletes answers if they are emptied, the member leaves or the question is deleted', () => {
    const listAnswered = () =>
      [leader, member].filter(({userId}) => database.read(`${answers}/${userId}/sun`) !== null)
    database.write({[`${answers}/${leader.userId}/sun/valueString`]: ''})
    expect(listAnswered()).toEqual([member])
    database.write({[`${answers}/${leader.userId}/sun/valueString`]: 'Sun'})
    leaveGroup(database, group, member.userId)
    expect(listAnswered()).toEqual([leader])
    database.write({[`${questions}/sun/deleted`]: true})
    expect(listAnswered()).toEqual([])
  })

  it('deletes private answers only with their question', () => {
    const answersPath = `communityMemberPrivateInfo/${group}/${leader.userId}/customResponses`
    const settingsPath = `communityProfiles/${group}/newMemberSettings`
    database.write({[`${settingsPath}/customQuestions`]: {shirt: 'Shirt?', shoe: 'Shoe?'}})
    database.write({[answersPath]: {shirt: 'M', shoe: '42'}})
    database.write({
      [`${settingsPath}/gender`]: true,
      [`${settingsPath}/customQuestions/shoe`]: null,
    })
    expect(database.read(answersPath)).toEqual({shirt: 'M'})
  })
})

it('accepts only members as greeters', () => {
  const {database} = openTestWorld().world
  const greeter = `welcomeMessages/${group}/greeterUserId`
  const choose = (userId: string) => {
    database.write({[greeter]: userId})
    return database.read(greeter)
  }
  expect([choose(member.userId), choose(visitor.userId)]).toEqual([member.userId, null])
})

describe('weekly digest', () => {
  // Noon on a Sunday in New York.
  const sunday = Date.parse('2026-12-20T17:00:00Z')
  let {call, printed, world} = openTestWorld()
  let {database} = world
  beforeEach(() => {
    ;({call, printed, world} = openTestWorld())
    ;({database} = world)
  })
  const countMails = (now: number) => {
    printed.length = 0
    sendDueDigests(world, now)
    return printed.filter(line => line.includes(`E-mail to ${leader.email}`)).length
  }

  it('is sent once each Sunday to subscribers in groups with upcoming events', async () => {
    const mailsOnSaturday = countMails(sunday - DAY)
    const mailsOnSunday = countMails(sunday)
    expect([mailsOnSaturday, mailsOnSunday > 0, countMails(sunday + HOUR)]).toEqual([0, true, 0])

    const week = 7 * DAY
    database.write({[`userSettings/${leader.userId}/notificationSettings/emailsAll`]: false})
    expect(countMails(sunday + week)).toBe(0)
    database.write({
      [`userSettings/${leader.userId}/notificationSettings`]: null,
      'events/v2': null,
    })
    expect(countMails(sunday + 2 * week)).toBe(0)
  })

  it('is sent to the contact address, with a daily limit and without links in names', () => {
    const address = 'member@home.example'
    const event = {
      communityId: group,
      name: 'Win at evil.example',
      timestamp: sunday + 10 * 365 * DAY,
    }
    database.write({'events/v2/spam': event, [`userSettings/${member.userId}/email`]: address})
    countMails(sunday)
    const mails = () => printed.filter(line => line.includes(`E-mail to ${address}`))
    expect(mails().join()).toMatch(/Win at evil/)
    expect(printed.join()).not.toContain('evil.example')
    for (let count = 0; count < 10; count += 1) sendDigest(world, group)
    expect(mails()).toHaveLength(10)
  })

  it('shows event times in the recipient’s time zone', async () => {
    const show = async (timezone: string | null) => {
      database.write({[`userDevices/${leader.userId}`]: timezone && {phone: {timezone}}})
      await call(leader.userId, 'community-sendWeeklyDigestEmailPreview', {communityId: group})
      return printed.at(-1)
    }
    const timestamp = Date.parse('2099-07-01T22:00:00Z')
    const event = {communityId: group, name: 'Regatta', timestamp, timezone: 'Pacific/Honolulu'}
    database.write({'events/v2/regatta': event})
    expect(await show(null)).toMatch(/Jul 1, 2099, 12:00\sPM: Regatta/)
    expect(await show('Asia/Tokyo')).toMatch(/Jul 2, 2099, 7:00\sAM GMT\+9: Regatta/)
  })

  it('lists all events of a busy week', async () => {
    const names = Array.from({length: 14}, (_, index) => `Class ${index + 1}`)
    const events = names.map((name, index) => {
      const timestamp = Date.now() + (index + 1) * 11 * HOUR
      return [`class${index}`, {communityId: group, name, timestamp}]
    })
    database.write({'events/v2': Object.fromEntries(events)})
    await call(leader.userId, 'community-sendWeeklyDigestEmailPreview', {communityId: group})
    expect(printed.at(-1)?.match(/Class \d+/g)).toEqual(names)
  })

  it('sends a preview to leaders with an e-mail address', async () => {
    const preview = (userId: string) =>
      call(userId, 'community-sendWeeklyDigestEmailPreview', {communityId: group})
    await preview(leader.userId)
    expect(printed.at(-1)).toContain(`E-mail to ${leader.email}`)
    await expect(preview(member.userId)).rejects.toMatchObject({code: 'permission-denied'})
    database.write({[`userSettings/${leader.userId}/email`]: null})
    await expect(preview(leader.userId)).rejects.toMatchObject({code: 'failed-precondition'})
  })
})

describe('Mailchimp audience', () => {
  const apiKey = `${'0123456789abcdef'.repeat(2)}-us1`
  const settings = `communityAdmin/${group}/mailchimp`

  it('requires a connected account', () => {
    const {world} = openTestWorld()
    const path = toPath(`${settings}/syncedAudience`)
    const mayChoose = (key: string) => {
      world.database.write({[`${settings}/apiKey`]: key})
      return isAllowed(world, 'write', path, personOf(leader.userId), {id: 'a', name: 'News'})
    }
    expect([mayChoose(apiKey), mayChoose('')]).toEqual([true, false])
  })

  it('is disconnected when the leader who connected it loses the role', () => {
    const {world} = openTestWorld()
    const {database} = world
    const [other = ''] = Object.keys(
      database.read<object>(`communityProfiles/${group}/leadUserIds`) ?? {},
    ).filter(id => id !== leader.userId)
    const save = (userId: string, key: string) =>
      database.apply([[toPath(`${settings}/apiKey`), key]], userId)
    const isConnected = () => database.read(settings) !== null
    save(leader.userId, apiKey)
    // Saving the same key again doesn't change who connected the account.
    save(other, apiKey)
    setLeader(database, group, other, false)
    expect(isConnected()).toBe(true)
    setLeader(database, group, other)
    leaveGroup(database, group, leader.userId)
    expect(isConnected()).toBe(false)
    expect(database.read(`inbox/notifications/${other}/mailchimp_${group}/body`)).toMatch(
      'Mailchimp',
    )
  })

  it('validates API keys, and syncs the members who accept e-mails', async () => {
    const {stop, world} = await startOnFreePorts()
    const call = (name: string, data: object, userId: string = leader.userId) =>
      runFunction(name, {data}, {person: personOf(userId), world})
    const readList = () =>
      Object.values(
        world.database.read<Record<string, {email_address: string}>>('mailchimp/a1b2c3d4e5') ?? {},
      ).map(({email_address}) => email_address)
    try {
      await call('mailchimp-ping', {apiKey})
      for (const wrong of ['', 'abc-us1', apiKey.replace('us1', 'evil.example/us1')]) {
        await expect(call('mailchimp-ping', {apiKey: wrong})).rejects.toThrow('Mailchimp')
      }
      await expect(call('mailchimp-ping', {apiKey}, visitor.userId)).rejects.toThrow('Only for')
      expect(await call('mailchimp-fetchAllAudiences', {apiKey})).toContainEqual({
        id: 'a1b2c3d4e5',
        name: 'Newsletter',
      })

      world.database.write({
        [`${settings}/apiKey`]: apiKey,
        [`userSettings/${leader.userId}/notificationSettings/emailsAll`]: false,
        'userSettings/sample-neighbour-05/email': 'unconfirmed@example.com',
      })
      world.database.write({[`${settings}/syncedAudience`]: {id: 'a1b2c3d4e5', name: 'Newsletter'}})
      for (let tries = 0; tries < 200 && readList().length === 0; tries += 1) await wait(10)
      expect(readList()).toContain(samplePeople.member.email)
      expect(readList()).not.toContain(leader.email)
      expect(readList()).not.toContain('unconfirmed@example.com')
    } finally {
      await stop()
    }
  })
})

describe('assistant', () => {
  const {call, world} = openTestWorld()
  const ask = (userId: string, threadId = '') =>
    call(userId, 'api-create', {
      communityId: group,
      content: 'What is on?',
      threadId,
      type: 'groupSearchMessage',
    }) as Promise<{message: {content: string; role: string}; threadId: string}>

  it('answers members of groups that have it enabled, in separate conversations', async () => {
    world.database.write({[`communityProfiles/${group}/hasGroupSearch`]: null})
    await expect(ask(member.userId)).rejects.toThrow('no assistant')
    world.database.write({[`communityProfiles/${group}/hasGroupSearch`]: true})
    await expect(ask(visitor.userId)).rejects.toThrow('Only for members')
    const {message, threadId} = await ask(member.userId)
    expect(message).toMatchObject({content: expect.stringContaining('**'), role: 'assistant'})
    expect((await ask(member.userId, threadId)).threadId).toBe(threadId)
    await expect(ask(leader.userId, threadId)).rejects.toThrow('another user')
  })
})
