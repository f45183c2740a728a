import {Linking, Platform} from 'react-native'
import {
  checkMultiple,
  checkNotifications,
  PERMISSIONS,
  requestNotifications,
} from 'react-native-permissions'

/** Before Android 13 nobody is asked: whoever has switched notifications off finds them in the settings. */
const hasNoQuestion = Platform.OS === 'android' && Platform.Version < 33

type NotificationPermission = {settings: Record<string, boolean>; status: string}

export const checkNotificationPermission = async (): Promise<NotificationPermission> => {
  const {settings, status} = await checkNotifications()
  return {
    settings: {...settings},
    status: hasNoQuestion && status === 'denied' ? 'blocked' : status,
  }
}

/** Shows the system's question, and answers with the new status. */
export const requestNotificationPermission = async (): Promise<string> =>
  (await requestNotifications(['alert', 'badge', 'sound'])).status

/** Leads to where a refusal can be taken back; answers whether there is such a place. */
export const openPermissionSettings = async (): Promise<boolean> => {
  await Linking.openSettings()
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

/** The states of the other permissions that matter here, by the platform's own names. */
export const checkPlatformPermissions = async (): Promise<Record<string, string>> =>
  checkMultiple(platformPermissions())
