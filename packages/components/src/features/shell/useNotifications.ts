import {useEffect} from 'react'
import {Platform} from 'react-native'
import {useStore} from 'react-redux'
import {ActiveThreadIdSelector} from '../standIns/navigationInputs'
import {
  HandleNotification,
  onForegroundPush,
  onNotificationPress,
  readLaunchNotification,
  ShowLocalNotification,
} from '../standIns/notificationDisplay'
import {useAppDispatch} from '../store/useAppDispatch'
import {isInDirectChats, isWorthShowing, readPush} from './foregroundPushes'
import {navigatorRef} from '../navigation/RootNavigation'

/** Opens pressed notifications, and shows the pushes that arrive while the app is in use. */
export const useNotifications = (hasScreens: boolean) => {
  const dispatch = useAppDispatch()
  const store = useStore()

  useEffect(() => {
    // iOS hands the launching notification over like any other press.
    if (!hasScreens || Platform.OS === 'ios') return
    void readLaunchNotification().then(async notification => {
      if (notification) await HandleNotification(notification, {mode: 'initial'}, dispatch)
    })
  }, [dispatch, hasScreens])

  useEffect(
    () =>
      onNotificationPress(
        notification => void HandleNotification(notification, {mode: 'foreground'}, dispatch),
      ),
    [dispatch],
  )

  useEffect(
    () =>
      onForegroundPush(description => {
        const notification = readPush(description)
        const reading = {
          isInDirectChats: navigatorRef.isReady() && isInDirectChats(navigatorRef.getRootState()),
          threadId: ActiveThreadIdSelector(store.getState()),
        }
        if (notification && isWorthShowing(notification, reading)) {
          void ShowLocalNotification(notification)
        }
      }),
    [store],
  )
}
