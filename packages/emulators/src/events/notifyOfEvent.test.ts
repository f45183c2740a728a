import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {DAY, HOUR} from '../durations.ts'
import {sendDueReminders} from '../notifications/reminders.ts'
import {recordLanguage} from '../records/readerLanguage.ts'
import {openFoundedGroup} from '../testWorld.ts'
import {describeForMail} from './describeForMail.ts'
import {readEvent} from './eventRecords.ts'
import {notifyOfEvent} from './notifyOfEvent.ts'

const zone = 'America/New_York'
const today = Date.parse('2027-06-08T00:00:00-04:00')

afterEach(() => jest.restoreAllMocks())

/** Opens a group with an event at 18:00. The time is 01:00 on the same day. */
async function openRun(fields: object = {}) {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(today + HOUR)
  const opened = await openFoundedGroup()
  const {call, group, leader, member, printed, visitor, world} = opened
  for (const userId of [leader, member, visitor]) {
    world.database.write({
      [`userDevices/${userId}`]: {phone: {timezone: zone}},
      [`userSettings/${userId}/email`]: `${userId}@example.com`,
    })
  }
  const event = {
    communityId: group,
    name: 'Tide run',
    timestamp: today + 18 * HOUR,
    timezone: zone,
    ...fields,
  }
  const eventId = await call<string>(leader, 'events-createEvent', {event})
  return {
    ...opened,
    answer: (userId: string, rsvpStatus: string, by = userId) =>
      call(by, 'events-updateOneRsvp', {eventId, rsvpStatus, userId}),
    change: (updates: object) => call(leader, 'api-update', {eventId, type: 'event', updates}),
    clock,
    eventId,
    /** returns the notifications and emails since the last call */
    takeMessages: () => printed.splice(0).filter(line => /^(Notice|E-mail)/.test(line)),
    inboxText: (userId: string) =>
      world.database
        .read<string>(`inbox/notifications/${userId}/event_${eventId}/body`)
        ?.replaceAll('\u2060', ''),
  }
}

describe('an event that was moved without notifying attendees', () => {
  it.each([
    ['later that day', {timestamp: today + 20 * HOUR}, /^New time: Tue, Jun 8, 8:00\sPM$/],
    ['to another day', {timestamp: today + 2 * DAY}, /^New time: Thu, Jun 10, 12:00\sAM$/],
    ['to another place', {location: 'Pier 3'}, /^New place: Pier 3$/],
  ])(
    'notifies people who were reminded of it, once, when it was moved %s',
    async (_, updates, words) => {
      const {answer, change, clock, takeMessages, member, inboxText, visitor, world} =
        await openRun()
      await answer(member, 'yes')
      const morning = today + 7 * HOUR + 60_000
      clock.mockReturnValue(morning)
      sendDueReminders(world, morning)
      expect(inboxText(member)).toMatch('Tide run at 6:00')
      takeMessages()
      await change({...updates, notificationMode: 'allMembers'})
      expect(inboxText(member)).toMatch(words)
      expect(inboxText(visitor)).toMatch(words)
      expect(takeMessages().filter(line => line.startsWith('Notice to Kenji'))).toHaveLength(1)
      await change({notes: 'Bring a towel'})
      expect(takeMessages()).toEqual([])
      await change({location: 'Pier 4'})
      expect(inboxText(member)).toBe('New place: Pier 4')
      // Isn't notified, and must not read the old place.
      expect(inboxText(visitor)).toBe('This event was changed')
    },
  )

  it('notifies people who registered after the day’s reminders', async () => {
    const {answer, change, clock, takeMessages, member} = await openRun()
    clock.mockReturnValue(today + 10 * HOUR)
    await answer(member, 'yes')
    takeMessages()
    await change({timestamp: today + 42 * HOUR})
    expect(takeMessages().join()).toMatch('Notice to Kenji')
  })

  it('notifies people who expect it on that day, also after a typing error has moved it to the past', async () => {
    const {answer, change, clock, member, inboxText, visitor, world} = await openRun()
    await answer(member, 'yes')
    sendDueReminders(world, today + 7 * HOUR)
    clock.mockReturnValue(today + 10 * HOUR)
    await answer(visitor, 'yes')
    // The 7th instead of the 9th.
    await change({timestamp: today - 8 * HOUR})
    await change({timestamp: today + 40 * HOUR})
    for (const userId of [member, visitor]) {
      expect(inboxText(userId)).toMatch(/^New time: Wed, Jun 9, 4:00\sPM$/)
    }
  })

  it('pushes and mails nobody more than 60 moves a day', async () => {
    const {answer, change, clock, inboxText, takeMessages, member} = await openRun()
    await answer(member, 'yes')
    clock.mockReturnValue(today + 10 * HOUR)
    const move = async (pier: number) => {
      takeMessages()
      await change({location: `Pier ${pier}`})
      return takeMessages().join()
    }
    for (let pier = 1; pier < 60; pier += 1) await move(pier)
    expect(await move(60)).toContain('New place: Pier 60')
    expect([await move(61), inboxText(member)]).toEqual(['', 'New place: Pier 61'])
  })

  it('notifies people who were told that it is today', async () => {
    const {answer, change, clock, member, inboxText, world} = await openRun({
      timestamp: today + 3 * DAY,
    })
    await answer(member, 'yes')
    clock.mockReturnValue(today + 7 * HOUR)
    sendDueReminders(world, today + 7 * HOUR)
    await change({timestamp: today + 20 * HOUR})
    expect(inboxText(member)).toMatch(/^New time: Tue, Jun 8, 8:00/)
    await change({timestamp: today + 3 * DAY})
    expect(inboxText(member)).toMatch(/^New time: Fri, Jun 11/)
  })

  it('sends a reminder on its new day, or a notification if that day’s reminders were already sent', async () => {
    const {answer, change, clock, leader, member, inboxText, world} = await openRun()
    await answer(member, 'yes')
    const passTo = (time: number) => {
      clock.mockReturnValue(time)
      sendDueReminders(world, time)
    }
    passTo(today + 7 * HOUR)
    await change({timestamp: today + 2 * DAY + 18 * HOUR})
    expect(inboxText(leader)).toBeUndefined()
    passTo(today + 2 * DAY + 7 * HOUR)
    expect(inboxText(member)).toMatch('Tide run at 6:00')
    await change({timestamp: today + 3 * DAY + 18 * HOUR})
    await change({timestamp: today + 2 * DAY + 19 * HOUR})
    expect(inboxText(member)).toMatch(/^New time: Thu, Jun 10, 7:00/)
  })
})

it('names the place in pushes about a new time or a free place, as it may have changed silently', async () => {
  const {answer, change, takeMessages, member, visitor} = await openRun({attendanceCapacity: 1})
  await answer(member, 'yes')
  await answer(visitor, 'yes')
  await change({location: 'Pier 3'})
  takeMessages()
  await change({notificationMode: 'rsvpedOnly', timestamp: today + 20 * HOUR})
  await answer(member, '')
  const pushes = takeMessages().filter(line => line.startsWith('Notice'))
  expect(pushes).toEqual([
    expect.stringMatching(/^Notice to Kenji.*New time: .*8:00\sPM\nPier 3$/),
    expect.stringMatching(/^Notice to Noor.*New time: .*You are on the waitlist\nPier 3$/),
    expect.stringMatching(/^Notice to Noor.*You have a place now\n.*8:00\sPM\nPier 3$/),
  ])
})

it('names the year of a past date, so that attendees notice a mistake', async () => {
  const {answer, change, member, inboxText} = await openRun()
  await answer(member, 'yes')
  await change({notificationMode: 'rsvpedOnly', timestamp: today - 100 * DAY})
  expect(inboxText(member)).toMatch(/^New time: Sat, Feb 27, 2027,/)
})

it('notifies attendees of a new time even if they have blocked the host', async () => {
  const {answer, change, call, eventId, takeMessages, leader, member, visitor, world} =
    await openRun({
      communityId: '',
    })
  await answer(member, 'yes')
  await answer(visitor, 'maybe')
  await answer(visitor, '')
  await call(leader, 'api-create', {eventId, type: 'eventInvites', userIds: [visitor]})
  world.database.write({
    [`userBlocks/${member}/${leader}`]: true,
    [`userBlocks/${visitor}/${leader}`]: true,
  })
  takeMessages()
  await change({notes: 'Bring a towel', notificationMode: 'rsvpedOnly'})
  expect(takeMessages()).toEqual([])
  await change({notificationMode: 'rsvpedOnly', timestamp: today + 19 * HOUR})
  expect(takeMessages()).toEqual([
    expect.stringMatching(
      /^E-mail to 1 people: Tide run: New time: Tue, Jun 8, 7:00\sPM\nChanged: time\n.*7:00\sPM\n\S*\/event/,
    ),
    expect.stringMatching(/^Notice to Kenji Morita: Tide run: New time: Tue, Jun 8, 7:00\sPM$/),
  ])
})

it('emails announcements neither to their author, nor to people who have blocked them, nor to former members', async () => {
  const {answer, call, eventId, group, takeMessages, leader, member, visitor, world} =
    await openRun()
  await answer(member, 'yes')
  await answer(visitor, 'yes')
  const announce = async (messageId: string) => {
    takeMessages()
    const message = {content: 'Bring gloves', flags: {announce: true}, ownerId: leader}
    await call(leader, 'threads-sendNewMessage', {message, messageId, threadId: eventId})
    return takeMessages().find(line => line.startsWith('E-mail'))
  }
  expect(await announce('m1')).toContain('to 2 people')
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(await announce('m2')).toContain('to 1 people')
  world.database.write({[`userBlocks/${visitor}/${leader}`]: true})
  expect(await announce('m3')).toBeUndefined()
})

it('notifies the people whom the host chose, by push and email in their language', async () => {
  const {answer, change, takeMessages, member, visitor, world} = await openRun()
  await answer(member, 'yes')
  await answer(visitor, 'maybe')
  takeMessages()
  await change({notes: 'Bring a towel', notificationMode: 'rsvpedOnly'})
  expect(takeMessages()).toEqual([
    expect.stringContaining('E-mail to 1 people'),
    expect.stringContaining('Notice to Kenji'),
  ])
  recordLanguage(world.database, member, 'ja-JP')
  world.database.write({[`userSettings/${visitor}/notificationSettings/emailsAll`]: false})
  await change({notes: 'Bring two towels', notificationMode: 'allMembers'})
  expect(takeMessages()).toEqual([
    expect.stringMatching(/^Notice .*This event was changed\nTue, Jun 8, 6:00\sPM$/),
    expect.stringMatching(
      /^E-mail to 1 people: Tide run: イベントの内容が変更されました\n変更点：説明\nNight walkers\n6月8日\(火\) 18:00\n\/events/,
    ),
    expect.stringMatching(/^Notice .*イベントの内容が変更されました\n6月8日\(火\) 18:00$/),
  ])
})

describe('emails', () => {
  const mailsOf = (lines: string[]) =>
    lines.flatMap(line => (line.startsWith('E-mail') ? line.replace(/^E-mail to /, '') : []))

  it.each([
    ['canceled', 'api-update', {updates: {canceled: true}}],
    ['deleted', 'api-remove', {}],
  ])('tell each guest once that an event was %s', async (_, name, payload) => {
    const {answer, call, eventId, takeMessages, leader, member, visitor, world} = await openRun({
      location: 'Pier 3',
    })
    await answer(member, 'yes')
    await answer(visitor, 'maybe')
    world.database.write({[`userDevices/${visitor}/phone/timezone`]: 'America/Chicago'})
    const cancel = () => call(leader, name, {...payload, eventId, type: 'event'})
    takeMessages()
    await cancel()
    const [first, second, ...more] = mailsOf(takeMessages())
    const words = 'Tide run: This event was canceled\nNight walkers\nTue, Jun 8,'
    expect(first).toMatch(new RegExp(`^1 people: ${words} 6:00\\sPM\nPier 3\n`))
    expect(second).toMatch(new RegExp(`^1 people: ${words} 5:00\\sPM CDT\nPier 3\n`))
    expect(more).toEqual([])
  })

  it.each([
    ['canceled', 'api-update', {updates: {canceled: true}}],
    ['deleted', 'api-remove', {}],
  ])(
    'tell invited people that an event was %s, but not former members who were only interested',
    async (_, name, payload) => {
      const {answer, call, eventId, group, takeMessages, leader, member, visitor} = await openRun()
      await answer(member, 'maybe')
      await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
      await call(leader, 'api-create', {eventId, type: 'eventInvites', userIds: [visitor]})
      takeMessages()
      await call(leader, name, {...payload, eventId, type: 'event'})
      expect(takeMessages()).toEqual([
        expect.stringMatching(/^E-mail to 1 people: .*canceled/),
        expect.stringMatching(/^Notice to Noor[^,]*canceled/),
      ])
    },
  )

  it('tell guests that they get or lose a place, unless they have turned off emails', async () => {
    const {answer, change, takeMessages, leader, member, visitor, world} = await openRun({
      attendanceCapacity: 1,
    })
    await answer(member, 'yes')
    await answer(visitor, 'yes')
    takeMessages()
    await change({attendanceCapacity: 2})
    expect(mailsOf(takeMessages())).toEqual([expect.stringContaining('You have a place now\n')])
    await change({attendanceCapacity: 1})
    expect(mailsOf(takeMessages())).toEqual([
      expect.stringContaining('You are on the waitlist now\n'),
    ])
    await answer(member, '', leader)
    expect(mailsOf(takeMessages())).toEqual([
      expect.stringContaining('You have a place now\n'),
      expect.stringContaining('You are no longer registered for this event\n'),
    ])
    world.database.write({[`userSettings/${visitor}/notificationSettings/emailsAll`]: false})
    await answer(visitor, '', leader)
    expect(mailsOf(takeMessages())).toEqual([])
  })

  it('reach an unconfirmed address with a cancellation after the limit for other emails is reached', async () => {
    const {answer, call, change, eventId, takeMessages, leader, member} = await openRun()
    await answer(member, 'yes')
    takeMessages()
    for (let count = 0; count < 12; count++) {
      await change({notes: `Version ${count}`, notificationMode: 'rsvpedOnly'})
    }
    expect(mailsOf(takeMessages())).toHaveLength(10)
    await call(leader, 'api-update', {eventId, type: 'event', updates: {canceled: true}})
    expect(mailsOf(takeMessages())).toHaveLength(1)
  })

  it('list what has changed', async () => {
    const {answer, eventId, takeMessages, leader, member, world} = await openRun({
      location: 'Pier 3',
    })
    await answer(member, 'yes')
    takeMessages()
    const event = {...readEvent(world.database, eventId), eventId}
    const mailOfChange = (former: object) => {
      notifyOfEvent(world, event, 'rsvpedOnly', {
        before: {...event, ...former},
        body: ['Changed', '変更'],
        senderId: leader,
        type: 'Event_Changed',
      })
      return mailsOf(takeMessages()).join()
    }
    expect(mailOfChange({location: 'Pier 4', notes: 'Bring a towel'})).toMatch(
      /\nChanged: place, description\nNight walkers\n.*\nPier 3\n/,
    )
    world.database.write({[`events/v2/${eventId}/location`]: null})
    delete event.location
    expect(mailOfChange({location: 'Pier 4'})).toContain('\nThe location is to be announced\n')
  })

  it('say when an event moves online', async () => {
    const {answer, change, takeMessages, member} = await openRun({location: 'Pier 3'})
    await answer(member, 'yes')
    takeMessages()
    const video = 'https://meet.example.com/1'
    await change({location: '', notificationMode: 'rsvpedOnly', video})
    const text = 'This event now takes place online'
    expect(mailsOf(takeMessages())).toEqual([
      expect.stringMatching(`: ${text}\nChanged: place, video link\n.+\n.+\n${text}\n`),
    ])
  })

  it('show the time and place only to those who may see the event', async () => {
    const {answer, eventId, group, member, visitor, world} = await openRun({location: 'Pier 3'})
    await answer(member, 'yes')
    const event = {...readEvent(world.database, eventId), eventId}
    const linesFor = (userId: string, fields = {}) =>
      describeForMail(world.database, {...event, ...fields}, userId).length
    expect([linesFor(member), linesFor(visitor)]).toEqual([3, 3])
    // The role has no members.
    const forRole = {roleIds: {crew: true}}
    expect([linesFor(member, forRole), linesFor(visitor, forRole)]).toEqual([3, 1])
    world.database.write({[`communityMembers/${group}/${visitor}`]: null})
    expect(linesFor(visitor)).toBe(3)
    const personal = {communityId: '', hostUserIds: {}, ownerId: 'host'}
    world.database.write({[`userBlocks/host/${visitor}`]: true})
    expect(linesFor(visitor, personal)).toBe(0)
  })

  it('show an announcement in the reader’s language, with a link to the chat', async () => {
    const {answer, call, eventId, group, takeMessages, leader, member, visitor, world} =
      await openRun()
    await answer(member, 'yes')
    await answer(visitor, 'yes')
    recordLanguage(world.database, member, 'ja-JP')
    takeMessages()
    const announce = async (fields: object, messageId: string) => {
      const message = {flags: {announce: true}, ownerId: leader, ...fields}
      await call(leader, 'threads-sendNewMessage', {message, messageId, threadId: eventId})
      return mailsOf(takeMessages()).toSorted()
    }
    const link = ZorviLinks.Event_Chat(group, eventId)
    expect(await announce({content: 'Bring gloves'}, 'm1')).toEqual([
      expect.stringMatching(new RegExp(`^1 people: .+, Tide run: Bring gloves\n${link}$`)),
      expect.stringMatching(new RegExp(`^1 people: .+（Tide run）: Bring gloves\n${link}$`)),
    ])
    const media = {p1: {contentType: 'image/jpeg', url: 'https://files.example/p1'}}
    expect(await announce({media}, 'm2')).toEqual([
      expect.stringContaining('Tide run: 📷 1 photo\n'),
      expect.stringContaining('（Tide run）: 📷 写真1枚\n'),
    ])
  })
})

it('tells people who get a place about that instead of the change, unless the event was moved', async () => {
  const {answer, change, takeMessages, leader, member, inboxText, visitor} = await openRun({
    attendanceCapacity: 1,
    hostUserIds: {},
  })
  await answer(leader, '')
  await answer(member, 'yes')
  await answer(visitor, 'yes')
  takeMessages()
  await change({attendanceCapacity: 2, notificationMode: 'allMembers'})
  expect([member, visitor].map(inboxText)).toEqual([
    'This event was changed',
    'You have a place now',
  ])
  expect(takeMessages().filter(line => line.startsWith('Notice'))).toHaveLength(2)
  await change({attendanceCapacity: 1, location: 'Pier 3', notificationMode: 'allMembers'})
  expect(inboxText(visitor)).toBe('New place: Pier 3. You are on the waitlist')
})

it.each(['yes', 'maybe', 'no', 'invited'])(
  'notifies a person whom a host removes from the list, with the RSVP %p',
  async going => {
    const {answer, eventId, leader, inboxText, visitor, world} = await openRun()
    world.database.write({[`eventAttendance/v2/${eventId}/${visitor}/going`]: going})
    await answer(visitor, '', leader)
    expect(inboxText(visitor)).toMatch(
      going === 'yes' ? 'no longer registered' : 'no longer on the list',
    )
  },
)

describe('a user who has left the group', () => {
  const leave = {type: 'communityMember'}

  it('is notified only of important changes to events that they still attend', async () => {
    const {answer, call, change, clock, group, takeMessages, member, world} = await openRun()
    await answer(member, 'yes')
    await call(member, 'api-remove', {...leave, communityId: group})
    takeMessages()
    await change({notes: 'Bring a towel', notificationMode: 'rsvpedOnly'})
    sendDueReminders(world, today + 7 * HOUR)
    expect(takeMessages().join()).not.toContain('Kenji')
    await change({notificationMode: 'rsvpedOnly', timestamp: today + 19 * HOUR})
    expect(takeMessages().join()).toContain('Notice to Kenji')
    // After registering again as a guest, they are notified like others.
    clock.mockReturnValue(today + 3 * HOUR)
    await change({requiresCommunitySignUp: false})
    await answer(member, '')
    await answer(member, 'yes')
    await change({notes: 'Bring two towels', notificationMode: 'rsvpedOnly'})
    expect(takeMessages().join()).toContain('Notice to Kenji')
  })

  it('keeps inbox items of events that another of their groups hosts, and the group’s settings', async () => {
    const {call, eventId, group, join, leader, member, inboxText, world} = await openRun()
    const muted = `userSettings/${member}/groupSettings/${group}/notificationSettings`
    const settings = {eventsNew: {enabled: false, timestamp: 1}}
    const {communityId: other} = await call<{communityId: string}>(
      member,
      'community-createCommunity',
      {name: 'Day walkers'},
    )
    const deepLink = `/events/${group}/${eventId}`
    world.database.write({
      [`events/v2/${eventId}/collaborators/${other}`]: {createdBy: leader, status: 'accepted'},
      [`inbox/notifications/${member}/event_${eventId}`]: {
        body: 'New',
        deepLink,
        senderId: leader,
        type: 'Event_NewEvent',
      },
      [`inbox/notifications/${member}/benefit_tea`]: {deepLink: `/benefits/${group}/tea`},
      'benefits/tea/networkId': 'walkers',
      [`networks/walkers/communityIds`]: {[group]: true, [other]: true},
      [muted]: settings,
    })
    await call(member, 'api-remove', {...leave, communityId: group})
    expect(inboxText(member)).toBe('New')
    const linkOf = (item: string) =>
      world.database.read(`inbox/notifications/${member}/${item}/deepLink`)
    expect([linkOf(`event_${eventId}`), linkOf('benefit_tea')]).toEqual([
      `/events/${other}/${eventId}`,
      `/benefits/${other}/tea`,
    ])
    await join(member)
    expect(world.database.read(muted)).toEqual(settings)
  })
})

it.each<[string, (run: Awaited<ReturnType<typeof openRun>>) => Promise<unknown>, string]>([
  ['get a place', ({answer, visitor}) => answer(visitor, ''), 'You have a place now'],
  [
    'are removed by a host',
    ({answer, leader, member}) => answer(member, '', leader),
    'You are no longer registered',
  ],
])('people who have muted the group are notified when they %s', async (_, act, text) => {
  const run = await openRun({attendanceCapacity: 1})
  const {answer, clock, group, member, takeMessages, visitor, world} = run
  const settings = `userSettings/${member}/groupSettings/${group}/notificationSettings`
  world.database.write({[`${settings}/eventsUpdated/enabled`]: false})
  await answer(visitor, 'yes')
  clock.mockReturnValue(today + 2 * HOUR)
  await answer(member, 'yes')
  await act(run)
  expect(takeMessages().join()).toMatch(`Notice to Kenji Morita: Tide run: ${text}`)
})

it.each([
  ['canceled', 'api-update', {updates: {canceled: true}}],
  ['deleted', 'api-remove', {}],
])(
  'of those who have muted the group, only attendees get a push when an event is %s',
  async (_, name, payload) => {
    const {answer, call, eventId, group, leader, member, takeMessages, visitor, world} =
      await openRun()
    for (const userId of [member, visitor]) {
      const settings = `userSettings/${userId}/groupSettings/${group}/notificationSettings`
      world.database.write({[`${settings}/eventsUpdated/enabled`]: false})
    }
    await answer(member, 'yes')
    await answer(visitor, 'maybe')
    takeMessages()
    await call(leader, name, {...payload, eventId, type: 'event'})
    const pushes = takeMessages().filter(line => line.startsWith('Notice'))
    expect(pushes).toEqual([
      expect.stringMatching(/^Notice to Kenji Morita: Tide run: .* canceled/),
    ])
  },
)

it.each([
  ['canceled', 'api-update', {updates: {canceled: true}}],
  ['deleted', 'api-remove', {}],
])(
  'a co-hosting group’s leader learns who asks, and that the event is %s',
  async (_, name, payload) => {
    const {call, change, eventId, leader, takeMessages, visitor} = await openRun()
    const partner = {name: 'Pier choir', __context: {timezone: zone}}
    const {communityId} = await call<{communityId: string}>(
      visitor,
      'community-createCommunity',
      partner,
    )
    takeMessages()
    await change({collaborators: {[communityId]: {createdBy: leader, status: 'new'}}})
    const request = 'Night walkers asks Pier choir to hold this event with them'
    expect(takeMessages()).toEqual([
      expect.stringMatching(new RegExp(`^E-mail.*: ${request}\n.*\nTue, Jun 8, `)),
      expect.stringMatching(new RegExp(`^Notice to Noor.*: ${request}\nTue, Jun 8, `)),
    ])
    await call(visitor, 'events-collabAcceptInvite', {communityId, eventId})
    takeMessages()
    await call(leader, name, {...payload, eventId, type: 'event'})
    expect(takeMessages()).toContainEqual(
      expect.stringMatching(/^Notice to Noor.*: This event was canceled/),
    )
  },
)

it.each([
  ['allMembers', [expect.stringMatching(/^Notice to Ines .*: New event by Maya/)]],
  ['silent', []],
])(
  'when a group agrees to co-host, its members are notified like the others (%s)',
  async (notificationMode, expected) => {
    const {call, group, leader, member, takeMessages, visitor, world} = await openRun()
    const {communityId} = await call<{communityId: string}>(visitor, 'community-createCommunity', {
      __context: {timezone: zone},
      name: 'Pier choir',
    })
    const inviteId = 'choir-link'
    const owner = {userId: visitor}
    world.database.write({[`invites/personal/${inviteId}`]: {communityId, owner, type: 'share'}})
    // One of them is also in the group that was notified first.
    for (const userId of [member, 'sample-supporter']) {
      await call(userId, 'members-joinCommunity', {communityId, inviteId})
    }
    const event = {
      collaborators: {[communityId]: {createdBy: leader, status: 'new'}},
      communityId: group,
      name: 'Song walk',
      notificationMode,
      timestamp: today + 3 * DAY,
    }
    const eventId = await call<string>(leader, 'events-createEvent', {event})
    takeMessages()
    await call(visitor, 'events-collabAcceptInvite', {communityId, eventId})
    const notices = takeMessages().filter(line => /^Notice.*New event/.test(line))
    expect(notices).toEqual(expected)
  },
)
