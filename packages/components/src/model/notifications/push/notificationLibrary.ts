import type {PushNotificationPayload, ShownNotification} from './PushNotificationPayload'

type PressListener = (notification: PushNotificationPayload) => void

const worker = async () => {
  if (!globalThis.navigator?.serviceWorker) return undefined
  try {
    await navigator.serviceWorker.register('/notifications-worker.js')
  } catch {
    // Without a connection there may be none, and then nothing is shown either.
    return undefined
  }
  return navigator.serviceWorker.ready
}

/** A browser has no messaging style: the gathered messages stand below one another. */
const bodyOf = ({android, body}: PushNotificationPayload) =>
  android?.style?.messages?.map(({text}) => text).join('\n') || body

const shownNotifications = async () => (await (await worker())?.getNotifications()) ?? []

/** The browser shows the same notifications through the page's worker. */
export const notificationLibrary = {
  cancel: async (ids: string[]): Promise<void> => {
    for (const notification of await shownNotifications()) {
      if (ids.includes(notification.tag)) notification.close()
    }
  },
  display: async (notification: PushNotificationPayload): Promise<void> => {
    await (
      await worker()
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
  /** The worker opens the page at the notification's own address. */
  readLaunchPress: async (): Promise<PushNotificationPayload | undefined> => undefined,
  registerNotificationChannels: async (): Promise<void> => undefined,
  setBadge: async (_count: number): Promise<void> => undefined,
}
