import type {AppDispatch} from '../store/thunk'

/** Waits for the notifications area: so far no push arrives and no notification is shown. */
export type NotificationDescription = {
  android?: {groupId?: string}
  channelId?: string
  data?: {deepLink?: string; notificationType?: string; threadType?: string}
  hideInForeground?: boolean
  id?: string
  ios?: {threadId?: string}
}

type StopListening = () => void

export const readLaunchNotification = async (): Promise<NotificationDescription | undefined> =>
  undefined

export const onNotificationPress =
  (_listener: (notification: NotificationDescription) => void): StopListening =>
  () =>
    undefined

/** The listener gets the description that the push carries, as it came. */
export const onForegroundPush =
  (_listener: (description: unknown) => void): StopListening =>
  () =>
    undefined

export const HandleNotification = async (
  _notification: NotificationDescription,
  _options: {mode: 'foreground' | 'initial'},
  _dispatch: AppDispatch,
) => undefined

export const ShowLocalNotification = async (_notification: NotificationDescription) => undefined
