import {storage} from '@/model/store/storage/storage'
import {checkNotificationPermission, requestNotificationPermission} from './devicePermissions'

const blockedKey = 'notificationsBlocked'

/**
 * "granted", "denied" (the system would still prompt), "blocked", "limited" or "unavailable".
 * Android reports "blocked" only in response to a request, so it is stored until the permission is
 * granted.
 */
export const readNotificationStatus = async () => {
  const {status} = await checkNotificationPermission()
  if (status === 'granted') storage.remove(blockedKey)
  return status === 'denied' && storage.getString(blockedKey) ? 'blocked' : status
}

export const requestNotificationStatus = async () => {
  const status = await requestNotificationPermission()
  if (status === 'blocked') storage.set(blockedKey, 'true')
  return status
}
