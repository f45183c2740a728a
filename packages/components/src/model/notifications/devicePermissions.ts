type NotificationPermission = {settings: Record<string, boolean>; status: string}

/** In the words of the phones' library, where "denied" can still be asked. */
const statuses = {default: 'denied', denied: 'blocked', granted: 'granted'} as const

/** In a browser the page itself knows whether it may show notifications. */
export const checkNotificationPermission = async (): Promise<NotificationPermission> => ({
  settings: {},
  status: typeof Notification === 'undefined' ? 'unavailable' : statuses[Notification.permission],
})

/** Shows the browser's question, and answers with the new status. */
export const requestNotificationPermission = async (): Promise<string> =>
  typeof Notification === 'undefined'
    ? 'unavailable'
    : statuses[await Notification.requestPermission()]

/** Leads to where a refusal can be taken back; a page can't open its browser's settings. */
export const openPermissionSettings = async (): Promise<boolean> => false

/** The states of the other permissions that matter here, by the platform's own names. */
export const checkPlatformPermissions = async (): Promise<Record<string, string>> => ({})
