import {onlineManager} from '@tanstack/react-query'
import {useEffect} from 'react'
import {Platform} from 'react-native'
import {useStore} from 'react-redux'
import {NotificationDataKeys} from '@/config/settings'
import {ActiveThreadIdSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {isInsideStack} from '@/model/navigation/routeState'
import {HandleNotification} from '@/model/notifications/push/HandleNotification'
import {notificationLibrary} from '@/model/notifications/push/notificationLibrary'
import {deleteOldPushToken} from '@/model/notifications/push/signOutState'
import {readPush} from '@/model/notifications/push/PushNotificationPayload'
import {ShowLocalNotification} from '@/model/notifications/push/ShowLocalNotification'
import {onPush, onSystemPress, readSystemLaunchPress} from '@/model/notifications/pushMessaging'
import {isWorthShowing} from './foregroundPushes'

const readData = (data: Record<string, unknown> = {}) =>
  readPush(data[NotificationDataKeys.description] ?? data[NotificationDataKeys.options])

/** Opens pressed notifications, and shows the pushes that arrive while the app is in use. */
export const useNotifications = (hasScreens: boolean) => {
  const store = useStore<ThreadsRootState>()

  // Whoever left without a connection is still reached here.
  useEffect(() => {
    const settle = () => void deleteOldPushToken().catch(() => undefined)
    settle()
    return onlineManager.subscribe(isOnline => {
      if (isOnline) settle()
    })
  }, [])

  useEffect(() => {
    if (!hasScreens) return
    const open = async () => {
      // An iPhone shows pushes itself, but for those that came while the app was in use.
      const ofSystem = Platform.OS === 'ios' ? readData(await readSystemLaunchPress()) : undefined
      const pressed = ofSystem ?? (await notificationLibrary.readLaunchPress())
      await HandleNotification(pressed, {mode: 'initial'})
    }
    // Whatever the phone's library says, the app has started.
    open().catch(() => undefined)
  }, [hasScreens])

  useEffect(() => {
    if (!hasScreens) return undefined
    const stops = [
      notificationLibrary.onPress(
        notification => void HandleNotification(notification, {mode: 'foreground'}),
      ),
      onSystemPress(data => void HandleNotification(readData(data), {mode: 'background'})),
      onPush(data => {
        const notification = readData(data)
        const reading = {
          isInDirectChats:
            navigatorRef.isReady() && isInsideStack(navigatorRef.getRootState(), 'DirectChatStack'),
          threadId: ActiveThreadIdSelector(store.getState()),
        }
        // A page behind others is in nobody's sight.
        const isSeen = Platform.OS !== 'web' || !document.hidden
        if (notification && (!isSeen || isWorthShowing(notification, reading))) {
          void ShowLocalNotification(notification)
        }
      }),
    ]
    return () => stops.forEach(stop => stop())
  }, [hasScreens, store])
}
