import {recordLanguage} from '../records/readerLanguage.ts'
import {startEmulators} from '../startEmulators.ts'
import type {PushMessage} from '../World.ts'
import {notifyOfApproval} from './notifyOfMembers.ts'
import {notifyPeople, type AppNotification} from './notifyPeople.ts'
import {sendDueReminders} from './reminders.ts'

let stop: () => Promise<void>
let world: Awaited<ReturnType<typeof startEmulators>>['world']
const pushes: {message: PushMessage; token: string}[] = []

beforeAll(async () => {
  ;({stop, world} = await startEmulators({portOffset: 'any'}))
})
afterAll(() => stop())

beforeEach(() => {
  pushes.length = 0
  world.clear()
  world.sendPush = (token, message) => {
    pushes.push({message, token})
    return 'sent'
  }
  world.database.write({
    'userDevices/ann/phone': {notificationToken: 'ann-phone', timezone: 'Asia/Tokyo'},
    'userDevices/bob/phone': {notificationToken: 'bob-phone'},
    'userSettings/ann/fullName': 'Ann',
    'userSettings/bob/fullName': 'Bob',
  })
})

const notification: AppNotification = {
  body: 'Hello',
  channelId: 'chatsNewCommunityMessage',
  communityId: 'run',
  deepLink: '/topics/run/t1',
  inboxId: 'thread_t1',
  notificationType: 'Chat_NewMessage',
  senderId: 'bob',
  threadId: 't1',
  threadType: 'communityThread',
  title: 'Routes',
  userIds: ['ann', 'bob'],
}
const channelOff = {'userSettings/ann/notificationSettings/chatsNewCommunityMessage/enabled': false}
const groupOff = {
  'userSettings/ann/groupSettings/run/notificationSettings/eventsNew/enabled': false,
}
const important = {channelId: 'miscellaneousImportant', threadId: undefined}
const benefit = {...important, notificationType: 'Benefits_NewBenefit'}
const groupChat = {
  channelId: 'chatsNewPrivateMessage',
  communityId: undefined,
  threadType: 'chatGroup',
}
const groupMention = {...groupChat, channelId: 'chatsMentions'}
const directChat = {...groupChat, threadType: 'chatDirect'}
const muted = {'userChatState/direct/ann/t1/notificationSettings/newMessages/enabled': false}
const joiner = {channelId: 'chatsNewMembers'}
const topic = 'threadState/ann/run/t1/notificationSettings/newMessages/enabled'
const topicOnAgain = {
  [topic]: true,
  [topic.replace('enabled', 'timestamp')]: 2,
  'userSettings/ann/groupSettings/run/notificationSettings/chatsNewCommunityMessage': {
    enabled: false,
    timestamp: 1,
  },
}

it.each([
  ['with the default settings', {}, true],
  ['who muted the topic', {[topic]: false}, false],
  ['who turned the channel off', channelOff, false],
  ['who turned it off, but this topic on', {...channelOff, [topic]: true}, true],
  ['who turned the group off', {...groupOff, [topic]: true}, false],
  ['who turned the group off, and this topic on again', topicOnAgain, true],
  ['who turned the group off, if it is important', groupOff, true, important],
  ['who turned the group off, about a new benefit', groupOff, false, benefit],
  ['who did not turn on new members, about a new member', {}, false, joiner],
  [
    'who turned on new members, about a new member',
    {[topic.replace('Messages', 'Members')]: true},
    true,
    joiner,
  ],
  ['who turned messages off, in a group chat', channelOff, false, groupChat],
  ['who turned messages off, if a group chat mentions them', channelOff, true, groupMention],
  ['who turned messages off, in a direct chat', channelOff, true, directChat],
  ['who muted the direct chat', muted, false, directChat],
] as [string, object, boolean, object?][])(
  'checks whether a push reaches users %s',
  (_, settings, isReached, ...about) => {
    world.database.write({...settings})
    notifyPeople(world, Object.assign({}, notification, ...about))
    expect(pushes.map(({token}) => token)).toEqual(isReached ? ['ann-phone'] : [])
    // Inbox items don't depend on push settings. The sender gets none.
    expect(world.database.read('inbox/notifications/ann/thread_t1/title')).toBe('Routes')
    expect(world.database.read('inbox/notifications/bob')).toBeNull()
  },
)

it.each([
  ['who allow pushes', 'granted', []],
  ['who deny pushes', 'denied', ['1 people']],
])('e-mails an approval to users %s: %s', (_, notifications, expected) => {
  const sendMail = jest.spyOn(world, 'sendMail')
  world.database.write({
    'userDevices/ann/phone/permissions': {notifications},
    'userSettings/ann/email': 'ann@example.com',
  })
  notifyOfApproval(world, 'run', 'ann')
  expect(sendMail.mock.calls.map(([address]) => address)).toEqual(expected)
  sendMail.mockRestore()
})

it('sends pushes and inbox items in each user’s language', () => {
  recordLanguage(world.database, 'ann', 'ja-JP')
  recordLanguage(world.database, 'bob', 'en-US')
  notifyPeople(world, {...notification, body: ['Moved', '移動しました'], senderId: undefined})
  const received = pushes.map(({message, token}) => [
    token,
    JSON.parse(message.data!.notification!).body,
  ])
  expect(Object.fromEntries(received)).toEqual({'ann-phone': '移動しました', 'bob-phone': 'Moved'})
  expect(world.database.read('inbox/notifications/ann/thread_t1/body')).toBe('移動しました')
  expect(world.database.read('inbox/notifications/bob/thread_t1/body')).toBe('Moved')
})

it('shortens long messages to the limit of the push service', () => {
  notifyPeople(world, {...notification, body: '走'.repeat(3000)})
  expect(Buffer.byteLength(JSON.stringify(pushes[0]!.message))).toBeLessThan(4096)
})

it('stops an address that is cut off from becoming a link', () => {
  notifyPeople(world, {
    ...notification,
    body: `${'a'.repeat(150)} https://example.com/${'b'.repeat(99)}`,
  })
  expect(world.database.read('inbox/notifications/ann/thread_t1/body')).toMatch(
    /aaa https:\u2060\/\/example\.\u2060com\/b+…$/,
  )
})

it('removes Markdown and links from notifications, except for messages', () => {
  const read = () => world.database.read<string>('inbox/notifications/ann/thread_t1/body')
  const body =
    'Asks to join **Bold** [us](https://evil.example) ~~now~~ _at_ @run_club_ny evil.example.'
  notifyPeople(world, {...notification, body, notificationType: 'Prospect_NewPending'})
  expect(read()).not.toMatch(/\*|~~|_at_|\]\(|:\/|evil\.example/)
  expect(read()).toContain('run_club_ny')
  // A push shows the text as it is.
  expect(JSON.parse(pushes[0]!.message.data.notification!).body).toBe(body)
  notifyPeople(world, {...notification, body: 'A message with **weight**'})
  expect(read()).toBe('A message with **weight**')
})

it('replaces the picture of an inbox item with that of the latest notification', () => {
  notifyPeople(world, {...notification, inboxPicture: {userId: 'bob'}})
  notifyPeople(world, {...notification, inboxPicture: {imageUri: 'https://a'}})
  expect(world.database.read('inbox/notifications/ann/thread_t1')).not.toHaveProperty('userId')
})

it('counts unread inbox items since the last visit for the bell', () => {
  const readBell = () => world.database.read('inAppBadges/ann/inboxNotifications')
  notifyPeople(world, notification)
  notifyPeople(world, notification)
  notifyPeople(world, {...notification, inboxId: 'event_e1'})
  expect(readBell()).toBe(2)
  world.database.write({'inbox/notifications/ann/event_e1/lastReadAt': Date.now()})
  expect(readBell()).toBe(1)
  world.database.write({
    'userImpressions/ann/NotificationCenterScreen': {count: 1, lastTimestamp: Date.now() + 1},
  })
  expect(readBell()).toBeNull()
})

describe('tab badges', () => {
  const badges = () => world.database.read<Record<string, object>>('inAppBadges/ann')
  const visit = (screen: string) =>
    world.database.write({[`userImpressionsByCommunity/ann/run/${screen}/lastTimestamp`]: 1})
  const message = {...notification, inboxId: undefined}
  const change = {
    ...message,
    channelId: 'eventsUpdated' as const,
    deepLink: '/events/run/e1',
    threadId: undefined,
  }

  beforeEach(() => {
    world.database.write({
      'eventAttendance/v2/e1/ann/going': 'yes',
      'userSettings/ann/communities/run': true,
    })
  })

  it('count each item once, until the user visits the screen', () => {
    notifyPeople(world, message)
    notifyPeople(world, message)
    notifyPeople(world, {...message, deepLink: '/topics/run/t2', threadId: 't2'})
    notifyPeople(world, change)
    expect(badges()).toMatchObject({
      communityBottomNavBadges: {run: {events: 1, topics: 2}},
      communityLastActivity: {run: expect.any(Number)},
      myEvents: 1,
    })
    // Other users can write any names below their own impressions.
    world.database.write({'userImpressions/bob/ann/t1/lastReadTimestamp': 1})
    expect(badges()).toMatchObject({communityBottomNavBadges: {run: {events: 1, topics: 2}}})
    world.database.write({'threadState/ann/run/t1/lastReadTimestamp': 1})
    expect(badges()).toMatchObject({communityBottomNavBadges: {run: {events: 1, topics: 1}}})
    visit('TopicsScreen')
    expect(badges()).toEqual({communityBottomNavBadges: {run: {events: 1}}, myEvents: 1})
    visit('EventsScreen')
    world.database.write({'userImpressions/ann/MyEventsScreen/lastTimestamp': 1})
    expect(badges()).toBeNull()
  })

  it('no longer count an event whose page the user has opened', () => {
    notifyPeople(world, {...change, inboxId: 'event_e1'})
    expect(badges()).toMatchObject({communityBottomNavBadges: {run: {events: 1}}, myEvents: 1})
    world.database.write({'inbox/notifications/ann/event_e1/lastReadAt': 1})
    expect(badges()).toBeNull()
  })

  it('no longer count deleted records, such as a member who has left', () => {
    world.database.write({
      'communityMembers/other/bob': true,
      'communityMembers/run/bob': true,
      'communityProspects/run/bob': true,
      'events/v2/e1/name': 'Dawn run',
      'userSettings/ann/communities/other': true,
    })
    notifyPeople(world, change)
    notifyPeople(world, {...change, deepLink: '/members/run/bob'})
    notifyPeople(world, {...change, deepLink: '/members/other/bob'})
    expect(badges()).toMatchObject({communityBottomNavBadges: {run: {events: 1, members: 1}}})
    world.database.write({'communityProspects/run/bob': null})
    expect(badges()).toMatchObject({communityBottomNavBadges: {run: {events: 1, members: 1}}})
    world.database.write({'communityMembers/run/bob': null, 'events/v2/e1': null})
    expect(badges()).toMatchObject({communityBottomNavBadges: {other: {members: 1}}})
    expect(badges()).not.toHaveProperty('communityBottomNavBadges.run')
    expect(badges()).not.toHaveProperty('communityLastActivity.run')
    expect(badges()).not.toHaveProperty('myEvents')
  })

  it.each([
    [
      'an event that the user leaves',
      'eventAttendance/v2/e1/ann',
      {events: 1, topics: 2},
      undefined,
    ],
    ['a chat that the user leaves', 'chatMembers/t1/members/ann', {events: 1, topics: 1}, 1],
    ['a topic that the user leaves', 'threadMembers/run/t1/ann', {events: 1, topics: 1}, 1],
  ])('no longer count %s', (_, left, tabs, myEvents) => {
    world.database.write({
      'chatMembers/t1/members/ann/type': 'member',
      'threadMembers/run/t1/ann/type': 'member',
    })
    notifyPeople(world, message)
    notifyPeople(world, {...message, deepLink: '/topics/run/t2', threadId: 't2'})
    notifyPeople(world, change)
    world.database.write({[left]: null})
    expect(badges()).toMatchObject({communityBottomNavBadges: {run: tabs}})
    expect(badges()?.myEvents).toBe(myEvents)
  })

  it.each([
    ['a guest', '/events/other/e1', 1],
    ['a member, who finds it in the group’s tab', '/events/run/e1', undefined],
  ])('of “My events” for the invitation of %s', (_, deepLink, myEvents) => {
    world.database.write({'eventAttendance/v2/e1/ann/going': 'invited'})
    notifyPeople(world, {...change, communityId: undefined, deepLink})
    expect(badges()?.myEvents).toBe(myEvents)
  })

  it('don’t count for users who muted the topic or are no members', () => {
    world.database.write({[topic]: false})
    notifyPeople(world, message)
    notifyPeople(world, {...message, deepLink: '/topics/other/t1', communityId: 'other'})
    expect(badges()).toBeNull()
  })
})

it('stops pushes to a device for its previous user when another one signs in', () => {
  world.database.write({'userDevices/bob/tablet': {notificationToken: 'ann-phone'}})
  notifyPeople(world, notification)
  expect(pushes).toEqual([])
})

it('sends one reminder a day, in the morning of the user’s time zone', () => {
  const sevenInTokyo = Date.parse('2027-06-07T07:05:00+09:00')
  const guests = {ann: {going: 'yes'}, bob: {going: 'yes'}}
  world.database.write({
    ...groupOff,
    'eventAttendance/v2': {e1: guests, e2: guests},
    'events/v2/e1': {
      location: 'Pier 3',
      name: 'Dawn run',
      timestamp: Date.parse('2027-06-07T18:00:00+09:00'),
    },
    // From a group that Ann has turned off.
    'events/v2/e2': {
      communityId: 'run',
      name: 'Night run',
      timestamp: Date.parse('2027-06-07T21:00:00+09:00'),
    },
    'userDevices/ann/old': {loginTimestamp: -1, timezone: 'America/New_York'},
  })
  sendDueReminders(world, sevenInTokyo)
  sendDueReminders(world, sevenInTokyo + 60_000)
  const received = pushes.map(({message, token}) => [
    token,
    JSON.parse(message.data.notification!).body,
  ])
  // 7 June 2027 is a Monday, so the weekly reminder is sent too.
  expect(received).toEqual([
    ['ann-phone', 'Dawn run at 6:00 PM\nPier 3'],
    ['ann-phone', 'Dawn run (Mon)'],
  ])
})

it.each([
  ['00:00', '12:00 AM'],
  ['05:00', '5:00 AM'],
  ['07:30', '7:30 AM'],
])('reminds people who have a place of an event at %s the evening before', (clock, time) => {
  const at = (text: string) => Date.parse(`2027-06-${text}:00+09:00`)
  world.database.write({
    'eventAttendance/v2/e1': {
      ann: {going: 'yes', timestampLastModified: 1},
      bob: {going: 'yes', timestampLastModified: 2},
    },
    'events/v2/e1': {
      attendanceCapacity: 1,
      name: 'Dawn run',
      timestamp: at(`09T${clock}`),
      timezone: 'America/New_York',
    },
    'userDevices/ann/phone/timezone': 'Asia/Tokyo',
    'userDevices/bob/phone/timezone': 'Asia/Tokyo',
  })
  pushes.length = 0
  for (const now of ['08T07:01', '08T19:01', '08T19:31', '08T23:01', '09T04:01', '09T07:01']) {
    sendDueReminders(world, at(now))
  }
  const reminders = pushes.map(({message, token}) => {
    const {body, title} = JSON.parse(message.data.notification!)
    return `${token}: ${title}: ${body}`.replaceAll(/\s/g, ' ')
  })
  expect(reminders).toEqual([`ann-phone: Tomorrow (Wed): Dawn run at ${time} GMT+9`])
})

it.each([
  [
    'to the east, on which they missed the morning',
    {from: 'America/New_York', landing: '08T08:05', start: '08T17:00', to: 'Europe/London'},
  ],
  [
    'to the west, where the date of the last reminders begins again',
    {from: 'Asia/Tokyo', landing: '09T00:05', start: '09T16:00', to: 'America/New_York'},
  ],
  [
    'to the west, where it is morning again',
    {from: 'America/New_York', landing: '07T13:05', start: '08T00:00', to: 'America/Los_Angeles'},
  ],
])(
  'reminds users once of the event and once of the week after a flight %s',
  (_, {from, landing, start, to}) => {
    const at = (text: string) => Date.parse(`2027-06-${text}Z`)
    world.database.write({
      'eventAttendance/v2/e1/ann/going': 'yes',
      'events/v2/e1': {name: 'Run', timestamp: at(start)},
      'userDevices/ann/phone/timezone': from,
    })
    for (let now = at('06T12:05'); now < at(start); now += 3_600_000) {
      if (now === at(landing)) world.database.write({'userDevices/ann/phone/timezone': to})
      sendDueReminders(world, now)
    }
    const titles = pushes.map(({message}) => JSON.parse(message.data.notification!).title)
    expect(titles.sort()).toEqual([expect.stringMatching(/^(Today|Tomorrow) /), 'Your week'])
  },
)

it('reminds interested users, and uses the event’s time zone for users without a device', () => {
  const atNoon = Date.parse('2027-06-08T12:00:00+09:00')
  world.database.write({
    'eventAttendance/v2/e1/cat': {going: 'maybe'},
    // From a group that the user has left.
    'eventAttendance/v2/e2/cat': {going: 'maybe'},
    'events/v2/e1': {name: 'Lunch', timestamp: atNoon, timezone: 'Asia/Tokyo'},
    'events/v2/e2': {communityId: 'run', name: 'Run', timestamp: atNoon},
    'userSettings/cat/fullName': 'Cat',
  })
  sendDueReminders(world, atNoon - 5 * 3_600_000 + 60_000)
  expect(world.database.read('inbox/notifications/cat')).toEqual({
    event_e1: expect.objectContaining({body: expect.stringContaining('Lunch at 12:')}),
  })
})
