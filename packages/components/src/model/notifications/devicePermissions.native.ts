import {Platform} from 'react-native'
import {
  checkMultiple,
  checkNotifications,
  PERMISSIONS,
  requestNotifications,
} from 'react-native-permissions'
import {openAppSettings} from '@/model/device/openAppSettings'

/**
 * Android has a permission prompt only since version 13. Before that, notifications are on unless
 * the user turned them off in the settings.
 */
const hasNoPermissionPrompt = Platform.OS === 'android' && Platform.Version < 33

type NotificationPermission = {settings: Record<string, boolean>; status: string}

export const checkNotificationPermission = async (): Promise<NotificationPermission> => {
  const {settings, status} = await checkNotifications()
  return {
    settings: {...settings},
    status: hasNoPermissionPrompt && status === 'denied' ? 'blocked' : status,
  }
}

/** Shows the system's prompt, and returns the new status. */
export const requestNotificationPermission = async (): Promise<string> =>
  (await requestNotifications(['alert', 'badge', 'sound'])).status

/**
 * Opens the system settings, where the user can change the answer. Returns whether they could be
 * opened.
 */
export const openPermissionSettings = async (): Promise<boolean> => {
  await openAppSettings()
  return true
}

const platformPermissions = () =>
  Platform.OS === 'ios'
    ? [
        PERMISSIONS.IOS.CALENDARS_WRITE_ONLY,
        PERMISSIONS.IOS.CAMERA,
        PERMISSIONS.IOS.CONTACTS,
        PERMISSIONS.IOS.PHOTO_LIBRARY,
      ]
    : [
        PERMISSIONS.ANDROID.CAMERA,
        PERMISSIONS.ANDROID.READ_EXTERNAL_STORAGE,
        PERMISSIONS.ANDROID.WRITE_CALENDAR,
        PERMISSIONS.ANDROID.WRITE_EXTERNAL_STORAGE,
      ]

/** The status of the other permissions that the app uses, by their platform names. */
export const checkPlatformPermissions = async (): Promise<Record<string, string>> =>
  checkMultiple(platformPermissions())
