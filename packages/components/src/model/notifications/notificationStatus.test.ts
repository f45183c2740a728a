import {storage} from '@/model/store/storage/storage'
import {checkNotificationPermission, requestNotificationPermission} from './devicePermissions'
import {readNotificationStatus, requestNotificationStatus} from './notificationStatus'

jest.mock('./devicePermissions')

it.each([
  ['refused once', ['denied'], 'denied'],
  ['refused twice', ['denied', 'blocked'], 'blocked'],
  ['closed the prompt by a tap beside it', ['blocked'], 'denied'],
  ['no longer sees a prompt', ['blocked', 'blocked'], 'blocked'],
])('on Android, a user who %s', async (_, answers, expected) => {
  storage.remove('notificationsBlocked')
  // Android doesn't tell whether it would still ask.
  jest.mocked(checkNotificationPermission).mockResolvedValue({settings: {}, status: 'denied'})
  for (const answer of answers) {
    jest.mocked(requestNotificationPermission).mockResolvedValueOnce(answer)
    await requestNotificationStatus()
  }
  expect(await readNotificationStatus()).toBe(expected)
})
