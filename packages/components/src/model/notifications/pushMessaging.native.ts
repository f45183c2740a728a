import {
  deleteToken,
  getInitialNotification,
  getMessaging,
  getToken,
  isDeviceRegisteredForRemoteMessages,
  onMessage,
  onNotificationOpenedApp,
  onTokenRefresh,
  registerDeviceForRemoteMessages,
  setBackgroundMessageHandler,
  unregisterDeviceForRemoteMessages,
} from '@react-native-firebase/messaging'
import {Platform} from 'react-native'

/** What a push carries. */
export type PushData = Record<string, unknown>

type Message = {data?: object} | null
const dataOf = (message: Message): PushData => ({...message?.data})

export const getPushToken = async (): Promise<string> => {
  const messaging = getMessaging()
  if (!isDeviceRegisteredForRemoteMessages(messaging)) {
    await registerDeviceForRemoteMessages(messaging)
  }
  return getToken(messaging)
}

/** Nothing that is sent to the token arrives any more. Needs a connection. */
export const deletePushToken = async (): Promise<void> => {
  // An iPhone shows pushes by itself, but it can stop listening at once.
  if (Platform.OS === 'ios') await unregisterDeviceForRemoteMessages(getMessaging())
  await deleteToken(getMessaging())
}

export const onPushTokenRefresh = (onRefresh: () => void): (() => void) =>
  onTokenRefresh(getMessaging(), onRefresh)

/** Pushes that arrive while the app is in use. */
export const onPush = (listener: (data: PushData) => void): (() => void) =>
  onMessage(getMessaging(), message => listener(dataOf(message)))

export const onBackgroundPush = (handle: (data: PushData) => Promise<void>): void =>
  setBackgroundMessageHandler(getMessaging(), message => handle(dataOf(message)))

/** iOS shows background pushes by itself, and tells of their presses here alone. */
export const onSystemPress = (listener: (data: PushData) => void): (() => void) =>
  onNotificationOpenedApp(getMessaging(), message => listener(dataOf(message)))

export const readSystemLaunchPress = async (): Promise<PushData | undefined> => {
  const message = await getInitialNotification(getMessaging())
  return message ? dataOf(message) : undefined
}
