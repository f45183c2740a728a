import {useAtomValue} from 'jotai'
import {useEffect} from 'react'
import {AppState, type AppStateStatus, BackHandler, Platform} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseMaybeUpdateThreadLastReadTimestamp} from '@/model/chat/markAsRead'
import {setUpQueryManagers} from '@/model/device/setUpQueryManagers'
import {clearAppIconBadge} from '@/model/notifications/appIconBadge'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {NotificationPermissionsPrompt} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import {onPushTokenRefresh} from '@/model/notifications/pushMessaging'
import {
  FirebaseSetIosBadgeCount,
  FirebaseUpdateFcmToken,
  updateNotificationPermissions,
  updateUserDevice,
} from '@/model/notifications/userDevice'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {OtaUpdateStatusAtom} from '../updates/otaUpdateStatusAtom'

/** Reports the device and app state to the back end. Renders nothing. */
export function Bootstrap() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)

  useEffect(() => {
    if (!userId) return
    const handleChange = async (state: AppStateStatus) => {
      if (state === 'active') logger.logEvent(AnalyticsEvent.App_Foregrounded)
      if (state === 'background') logger.logEvent(AnalyticsEvent.App_Backgrounded)

      const work: Promise<unknown>[] = []
      if (state === 'active' || state === 'background') {
        work.push(dispatch(updateUserDevice(userId, logger)))
      }
      if (Platform.OS === 'ios') {
        clearAppIconBadge()
        work.push(FirebaseSetIosBadgeCount(userId, 0))
      }
      if (state === 'inactive' || (state === 'background' && Platform.OS === 'android')) {
        work.push(dispatch(FirebaseMaybeUpdateThreadLastReadTimestamp()))
      } else if (state === 'active') {
        work.push(FirebaseUpdateFcmToken(userId, logger), updateNotificationPermissions(userId))
      }
      await Promise.allSettled(work)
    }
    const subscription = AppState.addEventListener('change', state => void handleChange(state))
    return () => subscription.remove()
  }, [dispatch, logger, userId])

  useEffect(() => {
    const subscription = AppState.addEventListener('memoryWarning', () =>
      logger.logEvent(AnalyticsEvent.App_MemoryWarning, {state: AppState.currentState}),
    )
    return () => subscription?.remove()
  }, [logger])

  useEffect(() => {
    if (!userId) return
    updateNotificationPermissions(userId).catch(() => undefined)
    return onPushTokenRefresh(() => void FirebaseUpdateFcmToken(userId, logger))
  }, [logger, userId])

  useEffect(() => {
    if (Platform.OS === 'web') return
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      logger.logEvent(AnalyticsEvent.BACK, {hardware: true})
      return false
    })
    return () => subscription.remove()
  }, [logger])

  useEffect(setUpQueryManagers, [])

  useFirstRunPrompt()
  return null
}

/** Asks for the notification permission at the first start, unless an update is about to restart the app. */
function useFirstRunPrompt() {
  const dispatch = useAppDispatch()
  const updateStatus = useAtomValue(OtaUpdateStatusAtom)
  useEffect(() => {
    if (updateStatus !== 'noUpdateAvailable') return
    void dispatch(
      NotificationsService.requestPermissionsWithPrompt(NotificationPermissionsPrompt.FIRST_RUN),
    )
  }, [dispatch, updateStatus])
}
