type NotificationPermission = {settings: Record<string, boolean>; status: string}

/**
 * Maps the browser's status to that of react-native-permissions, where "denied" can still be
 * requested.
 */
const statuses = {default: 'denied', denied: 'blocked', granted: 'granted'} as const

/** Browsers report the permission in `Notification.permission`. */
export const checkNotificationPermission = async (): Promise<NotificationPermission> => ({
  settings: {},
  status: typeof Notification === 'undefined' ? 'unavailable' : statuses[Notification.permission],
})

/** Shows the browser's prompt, and returns the new status. */
export const requestNotificationPermission = async (): Promise<string> =>
  typeof Notification === 'undefined'
    ? 'unavailable'
    : statuses[await Notification.requestPermission()]

/** A page can't open the browser's settings. */
export const openPermissionSettings = async (): Promise<boolean> => false

/** Camera, contacts and the like: browsers only ask when the app uses them. */
export const checkPlatformPermissions = async (): Promise<Record<string, string>> => ({})
