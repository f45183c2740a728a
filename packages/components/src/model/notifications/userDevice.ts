import {Platform} from 'react-native'
import {CodeVersion} from '@/config/CodeVersion'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {PermissionsChanged} from '@/model/auth/userDevicesActions'
import {selectDevicePermissions, type UserDevicesRootState} from '@/model/auth/userDevicesSelectors'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {FirebaseInstallations} from '@/model/data/FirebaseInstallations'
import {Device} from '@/model/device/device'
import type {AppThunk} from '@/model/store/thunk'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {checkNotificationPermission, checkPlatformPermissions} from './devicePermissions'
import {deleteOldPushToken} from './push/signOutState'
import {getPushToken} from './pushMessaging'

const emptyOnError = (read: Promise<string>) => read.catch(() => '')

/** The back end deletes the device's record at sign-out; a later write would restore it. */
const isInSession = (userId: string) => Boolean(Listeners.USER_SETTINGS[userId])

const deviceReference = (userId: string, deviceId: string) =>
  FirebaseDatabase().ref(databasePath`/userDevices/${userId}/${deviceId}`)

/**
 * Deletes the record through the database client, so that the deletion comes after pending writes
 * of this file. Otherwise these would restore the record.
 */
export const deleteUserDevice = (userId: string, deviceId: string) =>
  deviceReference(userId, deviceId).remove()

/** Stores this device's push token in the back end. */
export const FirebaseUpdateFcmToken = async (userId: string, logger: LoggingService) => {
  if (!userId) return
  const deviceId = await emptyOnError(Device.getId())
  if (!deviceId) return
  // The previous user's pushes would still arrive under the old token.
  await deleteOldPushToken().catch(() => undefined)
  const [notificationToken, instanceId] = await Promise.all([
    emptyOnError(getPushToken()),
    emptyOnError(FirebaseInstallations.getId()),
  ])
  if (!isInSession(userId)) return
  const notificationTokenInvalid = !notificationToken
  try {
    await deviceReference(userId, deviceId).update({
      instanceId,
      notificationToken,
      notificationTokenInvalid,
    })
  } catch (error) {
    const properties = {deviceId, instanceId, notificationTokenInvalid}
    logger.logError(error, 'failed to update fcm token', properties)
  }
}

const readPermissions = async (): Promise<Record<string, string>> => {
  const [notifications, others] = await Promise.all([
    checkNotificationPermission(),
    checkPlatformPermissions(),
  ])
  const entries = Object.entries(others).map(([id, status]) => [id.replaceAll('.', '-'), status])
  return {notifications: notifications.status, ...Object.fromEntries(entries)}
}

/** Updates this device's record in the back end, except for the push token. */
export const updateUserDevice =
  (userId: string, logger: LoggingService): AppThunk<Promise<void>, UserDevicesRootState> =>
  async (dispatch, getState) => {
    if (!userId) return
    const deviceId = await Device.getId()
    if (!deviceId) return
    const knownPermissions = selectDevicePermissions(getState())
    const permissions = await readPermissions()
    if (!isInSession(userId)) return
    const changed = Object.entries(permissions).filter(
      ([name, status]) => knownPermissions[name] !== status,
    )
    for (const [permission, status] of changed) {
      logger.logEvent(AnalyticsEvent.Permissions_Changed, {permission, status})
    }
    if (changed.length) dispatch(PermissionsChanged(permissions))

    const device = {
      appVersion: Device.appVersion,
      // The field is named after an older update system; it holds the version of the JavaScript
      // code.
      codePushVersion: CodeVersion,
      os: Platform.OS,
      timezone: deviceTimezone(),
    }
    try {
      await deviceReference(userId, deviceId).update({
        ...device,
        loginTimestamp: FirebaseServerTimestamp(),
        permissions,
      })
    } catch (error) {
      logger.logError(error, 'failed to update user device', {...device, deviceId})
    }
  }

export const updateNotificationPermissions = async (userId: string) => {
  if (!userId) return
  const {settings, status} = await checkNotificationPermission()
  const deviceId = await Device.getId()
  if (!deviceId || !isInSession(userId)) return
  await FirebaseDatabase()
    .ref(databasePath`/userDevices/${userId}/${deviceId}/notificationPermissionsIos`)
    .set({...settings, status})
    .catch(() => undefined)
}

export const FirebaseSetIosBadgeCount = async (userId: string, count: number) => {
  if (!userId) return
  await FirebaseDatabase()
    .ref(databasePath`/iosBadgeCounts/${userId}/count`)
    .set(count)
    .catch(() => undefined)
}
