import {getMessaging, getToken, onTokenRefresh} from '@react-native-firebase/messaging'

export const getPushToken = async (): Promise<string> => getToken(getMessaging())

export const onPushTokenRefresh = (onRefresh: () => void): (() => void) =>
  onTokenRefresh(getMessaging(), onRefresh)
