import {recordLanguage} from '../records/readerLanguage.ts'
import {startEmulators} from '../startEmulators.ts'
import type {PushMessage} from '../World.ts'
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

const news: AppNotification = {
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
const directChat = {...groupChat, threadType: 'chatDirect'}
const muted = {'userChatState/direct/ann/t1/notificationSettings/newMessages/enabled': false}
const joiner = {channelId: 'chatsNewMembers'}
const topic = 'threadState/ann/run/t1/notificationSettings/newMessages/enabled'

it.each([
  ['who chose nothing', {}, true],
  ['who muted the topic', {[topic]: false}, false],
  ['who turned the channel off', channelOff, false],
  ['who turned it off, but this topic on', {...channelOff, [topic]: true}, true],
  ['who turned the group off', {...groupOff, [topic]: true}, false],
  ['who turned the group off, when it is important', groupOff, true, important],
  ['who turned the group off, when it has a new benefit', groupOff, false, benefit],
  ['who didn’t ask to hear who joins', {}, false, joiner],
  ['who did', {[topic.replace('Messages', 'Members')]: true}, true, joiner],
  ['who turned messages off, in a group chat', channelOff, false, groupChat],
  ['who turned messages off, in a direct chat', channelOff, true, directChat],
  ['who muted the direct chat', muted, false, directChat],
] as [string, object, boolean, object?][])(
  'a push reaches those %s',
  (_, settings, isReached, ...about) => {
    world.database.write({...settings})
    notifyPeople(world, Object.assign({}, news, ...about))
    expect(pushes.map(({token}) => token)).toEqual(isReached ? ['ann-phone'] : [])
    // The inbox is no push: it tells everybody but the sender.
    expect(world.database.read('inbox/notifications/ann/thread_t1/title')).toBe('Routes')
    expect(world.database.read('inbox/notifications/bob')).toBeNull()
  },
)

it('tells everybody in their own language, by push and in the inbox', () => {
  recordLanguage(world.database, 'ann', 'ja-JP')
  recordLanguage(world.database, 'bob', 'en-US')
  notifyPeople(world, {...news, body: ['Moved', '移動しました'], senderId: undefined})
  const told = pushes.map(({message, token}) => [
    token,
    JSON.parse(message.data!.notification!).body,
  ])
  expect(Object.fromEntries(told)).toEqual({'ann-phone': '移動しました', 'bob-phone': 'Moved'})
  expect(world.database.read('inbox/notifications/ann/thread_t1/body')).toBe('移動しました')
  expect(world.database.read('inbox/notifications/bob/thread_t1/body')).toBe('Moved')
})

it('shortens a long message, which the push service would refuse', () => {
  notifyPeople(world, {...news, body: '走'.repeat(3000)})
  expect(Buffer.byteLength(JSON.stringify(pushes[0]!.message))).toBeLessThan(4096)
})

it('reads no name as Markdown, nor as a link', () => {
  const read = () => world.database.read<string>('inbox/notifications/ann/thread_t1/body')
  const body = 'Asks to join **Bold** [us](https://evil.example) ~~now~~ at evil.example.'
  notifyPeople(world, {...news, body, notificationType: 'Prospect_NewPending'})
  expect(read()).not.toMatch(/\*|~~|\]\(|:\/|evil\.example/)
  // A push shows the text as it is.
  expect(JSON.parse(pushes[0]!.message.data.notification!).body).toBe(body)
  notifyPeople(world, {...news, body: 'A message with **weight**'})
  expect(read()).toBe('A message with **weight**')
})

it('shows the picture of the latest news alone', () => {
  notifyPeople(world, {...news, inboxPicture: {userId: 'bob'}})
  notifyPeople(world, {...news, inboxPicture: {imageUri: 'https://a'}})
  expect(world.database.read('inbox/notifications/ann/thread_t1')).not.toHaveProperty('userId')
})

it('the bell counts unread news since the last visit, one for each subject', () => {
  const readBell = () => world.database.read('inAppBadges/ann/inboxNotifications')
  notifyPeople(world, news)
  notifyPeople(world, news)
  notifyPeople(world, {...news, inboxId: 'event_e1'})
  expect(readBell()).toBe(2)
  world.database.write({'inbox/notifications/ann/event_e1/lastReadAt': Date.now()})
  expect(readBell()).toBe(1)
  world.database.write({
    'userImpressions/ann/NotificationCenterScreen': {count: 1, lastTimestamp: Date.now() + 1},
  })
  expect(readBell()).toBeNull()
})

describe('the badges of the bars', () => {
  const badges = () => world.database.read<Record<string, object>>('inAppBadges/ann')
  const visit = (screen: string) =>
    world.database.write({[`userImpressionsByCommunity/ann/run/${screen}/lastTimestamp`]: 1})
  const message = {...news, inboxId: undefined}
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

  it('count each subject once, until somebody has looked', () => {
    notifyPeople(world, message)
    notifyPeople(world, message)
    notifyPeople(world, {...message, deepLink: '/topics/run/t2', threadId: 't2'})
    notifyPeople(world, change)
    expect(badges()).toMatchObject({
      communityBottomNavBadges: {run: {events: 1, topics: 2}},
      communityLastActivity: {run: expect.any(Number)},
      myEvents: 1,
    })
    // Others name their own counters as they like.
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

  it('leave out what is no more, such as a member who left again', () => {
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
    expect(badges()).not.toHaveProperty('myEvents')
  })

  it('stay as they are for whoever muted it, and for who is no member', () => {
    world.database.write({[topic]: false})
    notifyPeople(world, message)
    notifyPeople(world, {...message, deepLink: '/topics/other/t1', communityId: 'other'})
    expect(badges()).toBeNull()
  })
})

it('a device that another person signs in on stops hearing for the last one', () => {
  world.database.write({'userDevices/bob/tablet': {notificationToken: 'ann-phone'}})
  notifyPeople(world, news)
  expect(pushes).toEqual([])
})

it('reminds each person once, in the morning where they are, of what is on that day', () => {
  const sevenInTokyo = Date.parse('2027-06-07T07:05:00+09:00')
  const guests = {ann: {going: 'yes'}, bob: {going: 'yes'}}
  world.database.write({
    ...groupOff,
    'eventAttendance/v2': {e1: guests, e2: guests},
    'events/v2/e1': {name: 'Dawn run', timestamp: Date.parse('2027-06-07T18:00:00+09:00')},
    // Of a group that Ann has switched off.
    'events/v2/e2': {
      communityId: 'run',
      name: 'Night run',
      timestamp: Date.parse('2027-06-07T21:00:00+09:00'),
    },
    'userDevices/ann/old': {loginTimestamp: -1, timezone: 'America/New_York'},
  })
  sendDueReminders(world, sevenInTokyo)
  sendDueReminders(world, sevenInTokyo + 60_000)
  const told = pushes.map(({message, token}) => [
    token,
    JSON.parse(message.data.notification!).body,
  ])
  // 7 June 2027 is a Monday, which also brings the week.
  expect(told).toEqual([
    ['ann-phone', 'Dawn run at 6:00 PM'],
    ['ann-phone', 'Dawn run'],
  ])
})

it('reminds of a run at dawn before it starts, and only those who have a place', () => {
  const at = (clock: string) => Date.parse(`2027-06-08T${clock}:00+09:00`)
  world.database.write({
    'eventAttendance/v2/e1': {
      ann: {going: 'yes', timestampLastModified: 1},
      bob: {going: 'yes', timestampLastModified: 2},
    },
    'events/v2/e1': {
      attendanceCapacity: 1,
      name: 'Dawn run',
      timestamp: at('06:30'),
      timezone: 'Asia/Tokyo',
    },
  })
  pushes.length = 0
  for (const clock of ['04:59', '05:01', '06:01', '07:01']) sendDueReminders(world, at(clock))
  expect(pushes.map(({token}) => token)).toEqual(['ann-phone'])
})

it('reminds who is interested too, and who has no device, by the time at the event', () => {
  const atNoon = Date.parse('2027-06-08T12:00:00+09:00')
  world.database.write({
    'eventAttendance/v2/e1/cat': {going: 'maybe'},
    // Of a group that they have left.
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
