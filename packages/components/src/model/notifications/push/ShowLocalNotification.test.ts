import {notificationLibrary} from './notificationLibrary'
import type {PushNotificationPayload, ShownNotification} from './PushNotificationPayload'
import {ShowLocalNotification} from './ShowLocalNotification'

jest.mock('react-native', () => ({Platform: {OS: 'android'}}))

const mockShown = new Map<string, PushNotificationPayload>()
jest.mock('./notificationLibrary', () => ({
  notificationLibrary: {
    display: jest.fn(async (notification: PushNotificationPayload) => {
      mockShown.set(notification.id!, notification)
    }),
    list: jest.fn(async (): Promise<ShownNotification[]> =>
      [...mockShown].map(([id, notification]) => ({id, notification})),
    ),
  },
}))

const message = (id: string, threadId: string, text = id): PushNotificationPayload => ({
  android: {groupId: threadId, style: {messages: [{text}], type: 3}},
  data: {id},
  id,
})

const textsOf = (id: string) => mockShown.get(id)?.android?.style?.messages?.map(({text}) => text)

beforeEach(() => mockShown.clear())

it('gathers a chat’s messages in one notification, also those that come at once', async () => {
  await Promise.all([
    ShowLocalNotification(message('a', 'topic')),
    ShowLocalNotification(message('b', 'topic')),
    ShowLocalNotification(message('c', 'other')),
    ShowLocalNotification(message('d', 'topic')),
  ])
  expect([...mockShown.keys()]).toEqual(['a', 'c'])
  expect(textsOf('a')).toEqual(['a', 'b', 'd'])
  // A press takes away what is shown.
  expect(mockShown.get('a')?.data?.id).toBe('a')
})

it('keeps the newest messages only', async () => {
  for (let count = 1; count <= 30; count += 1) {
    await ShowLocalNotification(message(`m${count}`, 'topic'))
  }
  expect(textsOf('m1')).toHaveLength(25)
  expect(textsOf('m1')?.at(-1)).toBe('m30')
})

it('shows a message alone when the others can’t be listed', async () => {
  jest.mocked(notificationLibrary.list).mockRejectedValueOnce(new Error('no list'))
  await ShowLocalNotification(message('a', 'topic'))
  expect(textsOf('a')).toEqual(['a'])
})
