import {storage} from '@/model/store/storage/storage'
import {checkNotificationPermission, requestNotificationPermission} from './devicePermissions'

/** "true" if Android doesn't show its prompt any more, "answered" if the user has answered it. */
const blockedKey = 'notificationsBlocked'

/**
 * "granted", "denied" (the system would still prompt), "blocked", "limited" or "unavailable".
 * Android reports "blocked" only in response to a request, so it is stored until the permission is
 * granted.
 */
export const readNotificationStatus = async () => {
  const {status} = await checkNotificationPermission()
  if (status === 'granted') storage.set(blockedKey, 'answered')
  return status === 'denied' && storage.getString(blockedKey) === 'true' ? 'blocked' : status
}

/**
 * Android also reports "blocked" if the user closes its first prompt by tapping beside it. It would still
 * prompt then, so the first "blocked" only counts after an answer.
 */
export const requestNotificationStatus = async () => {
  const status = await requestNotificationPermission()
  const isBlocked = status === 'blocked' && storage.getString(blockedKey) !== undefined
  storage.set(blockedKey, isBlocked ? 'true' : 'answered')
  return status
}
