import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {notificationLibrary} from './notificationLibrary'
import {deleteOldPushToken, recordSignIn, recordSignOut} from './signOutState'
import type {PushNotificationPayload, ShownNotification} from './PushNotificationPayload'
import {ShowLocalNotification} from './ShowLocalNotification'

jest.mock('react-native', () => ({Platform: {OS: 'android'}}))
jest.mock('@/model/analytics/AppLoggingService', () => ({AppLoggingService: {logError: jest.fn()}}))

const mockShown = new Map<string, PushNotificationPayload>()
/** The real validation of react-native-notify-kit. */
const mockValidate = jest.requireActual(
  'react-native-notify-kit/dist/validators/validateNotification',
).default
jest.mock('./notificationLibrary', () => ({
  notificationLibrary: {
    display: jest.fn(async (notification: PushNotificationPayload) => {
      mockValidate(notification)
      mockShown.set(notification.id!, notification)
    }),
    list: jest.fn(async (): Promise<ShownNotification[]> =>
      [...mockShown].map(([id, notification]) => ({id, notification})),
    ),
  },
}))

const mockDeletePushToken = jest.fn(async () => {})
jest.mock('../pushMessaging', () => ({deletePushToken: () => mockDeletePushToken()}))

const message = (id: string, threadId: string, text = id): PushNotificationPayload => ({
  android: {groupId: threadId, style: {messages: [{text}], type: 3}},
  data: {id},
  id,
})

const textsOf = (id: string) => mockShown.get(id)?.android?.style?.messages?.map(({text}) => text)

beforeEach(() => mockShown.clear())

it('combines a chat’s messages in one notification, even when they arrive at the same time', async () => {
  await Promise.all([
    ShowLocalNotification(message('a', 'topic')),
    ShowLocalNotification(message('b', 'topic')),
    ShowLocalNotification(message('c', 'other')),
    ShowLocalNotification(message('d', 'topic')),
  ])
  expect([...mockShown.keys()]).toEqual(['a', 'c'])
  expect(textsOf('a')).toEqual(['a', 'b', 'd'])
  // Pressing it removes the notification with this id.
  expect(mockShown.get('a')?.data?.id).toBe('a')
})

it('shows only the newest messages', async () => {
  for (let count = 1; count <= 30; count += 1) {
    await ShowLocalNotification(message(`m${count}`, 'topic'))
  }
  expect(textsOf('m1')).toHaveLength(25)
  expect(textsOf('m1')?.at(-1)).toBe('m30')
})

it('shows a message alone if the open notifications can’t be listed', async () => {
  jest.mocked(notificationLibrary.list).mockRejectedValueOnce(new Error('no list'))
  await ShowLocalNotification(message('a', 'topic'))
  expect(textsOf('a')).toEqual(['a'])
})

it('lets users expand a long text outside chats', async () => {
  const body = 'This event was moved to an earlier time. '.repeat(4)
  await ShowLocalNotification({body, data: {id: 'a'}, id: 'a', title: 'Walk'})
  // react-native-notify-kit's `AndroidStyle.BIGTEXT`.
  expect(mockShown.get('a')?.android?.style).toEqual({text: body, type: 1})
})

const chat = {groupId: 'topic', style: {messages: [{text: 'Hello'}], type: 3}}
const refusals = jest.mocked(AppLoggingService.logError)

it.each([
  ['without a channel', {android: {}, channelId: 'eventsNew'}, 'eventsNew', 0],
  ['for an unknown channel', {android: {channelId: 'later'}}, 'miscellaneousImportant', 0],
  ['of a chat, without a person', {android: chat}, 'miscellaneousImportant', 0],
  ['with nulls', {body: null, data: {deepLink: null}, ios: null}, 'miscellaneousImportant', 0],
  ['of a chat, without a list', {android: {style: {messages: {}, type: 3}}}, undefined, 1],
  ['that the library refuses', {android: {sound: 7}, data: {id: 'a', muted: true}}, undefined, 1],
])('shows a push %s', async (_, push, channelId, refused) => {
  refusals.mockClear()
  await ShowLocalNotification({id: 'a', title: 'A secret', ...push} as PushNotificationPayload)
  expect(mockShown.get('a')).toMatchObject({
    title: 'A secret',
    ...(channelId && {android: {channelId}}),
  })
  expect(refusals).toHaveBeenCalledTimes(refused)
  expect(JSON.stringify(refusals.mock.calls)).not.toContain('secret')
})

it('shows nothing after a sign-out, and deletes the token once online', async () => {
  mockDeletePushToken.mockRejectedValueOnce(new Error('offline'))
  recordSignOut('ben')
  await expect(deleteOldPushToken()).rejects.toThrow('offline')
  await ShowLocalNotification(message('a', 'topic'))
  expect(mockShown.size).toBe(0)
  expect(mockDeletePushToken).toHaveBeenCalledTimes(2)
  recordSignIn()
  await ShowLocalNotification(message('b', 'topic'))
  expect([...mockShown.keys()]).toEqual(['b'])
  expect(mockDeletePushToken).toHaveBeenCalledTimes(2)
})
