import {storage} from '@/model/store/storage/storage'
import {checkNotificationPermission, requestNotificationPermission} from './devicePermissions'

const blockedKey = 'notificationsBlocked'

/**
 * "granted", "denied" (the system would still ask), "blocked", "limited" or "unavailable". Android
 * tells only those who ask that it won't ask again, so that answer is kept until it changes.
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
