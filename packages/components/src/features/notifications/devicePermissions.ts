export type NotificationPermission = {settings: Record<string, boolean>; status: string}

const granted = (state: string) => (state === 'default' ? 'denied' : state)

/** In a browser the page itself knows whether it may show notifications. */
export const checkNotificationPermission = async (): Promise<NotificationPermission> => ({
  settings: {},
  status: typeof Notification === 'undefined' ? 'unavailable' : granted(Notification.permission),
})

/** The states of the other permissions that matter here, by the platform's own names. */
export const checkPlatformPermissions = async (): Promise<Record<string, string>> => ({})
