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

/** The data of a push. */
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

/** Stops all pushes to the current token. Requires a connection. */
export const deletePushToken = async (): Promise<void> => {
  // iOS displays pushes itself, but unregistering works at once, even offline.
  if (Platform.OS === 'ios') await unregisterDeviceForRemoteMessages(getMessaging())
  await deleteToken(getMessaging())
  if (Platform.OS !== 'ios') return
  // Firebase Auth verifies the app by a silent push before it sends a code, and otherwise shows a reCAPTCHA.
  await registerDeviceForRemoteMessages(getMessaging()).catch(() => undefined)
}

export const onPushTokenRefresh = (onRefresh: () => void): (() => void) =>
  onTokenRefresh(getMessaging(), onRefresh)

/** Reports pushes that arrive while the app is in the foreground. */
export const onPush = (listener: (data: PushData) => void): (() => void) =>
  onMessage(getMessaging(), message => listener(dataOf(message)))

export const onBackgroundPush = (handle: (data: PushData) => Promise<void>): void =>
  setBackgroundMessageHandler(getMessaging(), message => handle(dataOf(message)))

/** iOS displays background pushes itself, and reports presses on them only here. */
export const onSystemPress = (listener: (data: PushData) => void): (() => void) =>
  onNotificationOpenedApp(getMessaging(), message => listener(dataOf(message)))

export const readSystemLaunchPress = async (): Promise<PushData | undefined> => {
  const message = await getInitialNotification(getMessaging())
  return message ? dataOf(message) : undefined
}
