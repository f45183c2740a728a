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
import {shouldShowPush} from './shouldShowPush'

const readData = (data: Record<string, unknown> = {}) =>
  readPush(data[NotificationDataKeys.description] ?? data[NotificationDataKeys.options])

/** Opens pressed notifications, and shows pushes that arrive while the app is open. */
export const useNotifications = (hasScreens: boolean) => {
  const store = useStore<ThreadsRootState>()

  // After an offline sign-out, the device would still receive the previous user's pushes.
  useEffect(() => {
    const retryDeletion = () => void deleteOldPushToken().catch(() => undefined)
    retryDeletion()
    return onlineManager.subscribe(isOnline => {
      if (isOnline) retryDeletion()
    })
  }, [])

  useEffect(() => {
    if (!hasScreens) return
    const open = async () => {
      // iOS displays pushes itself, except for those that arrive while the app is open.
      const systemPress =
        Platform.OS === 'ios' ? readData(await readSystemLaunchPress()) : undefined
      const pressed = systemPress ?? (await notificationLibrary.readLaunchPress())
      await HandleNotification(pressed, {mode: 'initial'})
    }
    // Errors of the notification library must not affect the start.
    open().catch(() => undefined)
  }, [hasScreens])

  useEffect(() => {
    if (!hasScreens) return undefined
    const unsubscribers = [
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
        // In a hidden browser tab, the user isn't reading anything.
        const isSeen = Platform.OS !== 'web' || !document.hidden
        if (notification && (!isSeen || shouldShowPush(notification, reading))) {
          void ShowLocalNotification(notification)
        }
      }),
    ]
    return () => unsubscribers.forEach(stop => stop())
  }, [hasScreens, store])
}
