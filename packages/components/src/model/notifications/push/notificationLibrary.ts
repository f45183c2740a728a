import type {PushNotificationPayload, ShownNotification} from './PushNotificationPayload'

type PressListener = (notification: PushNotificationPayload) => void

const getServiceWorker = async () => {
  if (!globalThis.navigator?.serviceWorker) return undefined
  try {
    await navigator.serviceWorker.register('/notifications-worker.js')
  } catch {
    // Registration may fail while offline; then no notification can be shown.
    return undefined
  }
  return navigator.serviceWorker.ready
}

/** Browsers have no messaging style, so the messages become lines of the body. */
const bodyOf = ({android, body}: PushNotificationPayload) =>
  android?.style?.messages?.map(({text}) => text).join('\n') || body

const shownNotifications = async () => (await (await getServiceWorker())?.getNotifications()) ?? []

/** Shows notifications in browsers through a service worker. */
export const notificationLibrary = {
  cancel: async (ids: string[]): Promise<void> => {
    for (const notification of await shownNotifications()) {
      if (ids.includes(notification.tag)) notification.close()
    }
  },
  display: async (notification: PushNotificationPayload): Promise<void> => {
    await (
      await getServiceWorker()
    )?.showNotification(notification.title ?? '', {
      body: bodyOf(notification),
      data: notification,
      tag: notification.id,
    })
  },
  list: async (): Promise<ShownNotification[]> =>
    (await shownNotifications()).map(({data, tag}) => ({id: tag, notification: data})),
  onBackgroundPress: (_handle: (notification: PushNotificationPayload) => Promise<void>): void =>
    undefined,
  onPress: (listener: PressListener): (() => void) => {
    const handle = ({data}: MessageEvent) => {
      if (data?.pressedNotification) listener(data.pressedNotification)
    }
    globalThis.navigator?.serviceWorker?.addEventListener('message', handle)
    return () => globalThis.navigator?.serviceWorker?.removeEventListener('message', handle)
  },
  /** The service worker opens the page at the notification's link. */
  readLaunchPress: async (): Promise<PushNotificationPayload | undefined> => undefined,
  registerNotificationChannels: async (): Promise<void> => undefined,
  setBadge: async (_count: number): Promise<void> => undefined,
}
