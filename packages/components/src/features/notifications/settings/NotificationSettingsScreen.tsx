import {useQuery} from '@tanstack/react-query'
import BellOff from 'lucide-react-native/icons/bell-off'
import {useEffect} from 'react'
import {StyleSheet} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {onReturnToApp} from '@/model/device/onReturnToApp'
import {openPermissionSettings} from '@/model/notifications/devicePermissions'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {titleCase} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {NotificationSettings} from './NotificationSettings'

/**
 * Refetches when the user returns to the app: they may have changed the permission in the system
 * settings.
 */
const useNotificationPermissionsQuery = () => {
  const query = useQuery({
    networkMode: 'always',
    queryFn: async () => {
      const [hasPermissions, canRequest] = await Promise.all([
        NotificationsService.hasPermissions(),
        NotificationsService.canRequestNotificationPermissions(),
      ])
      return {canRequest, hasPermissions}
    },
    queryKey: ['notificationPermissions'],
  })
  const {refetch} = query
  useEffect(() => onReturnToApp(() => void refetch()), [refetch])
  return query
}

export function NotificationSettingsScreen() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {data, refetch} = useNotificationPermissionsQuery()

  const askForPermission = async () => {
    // In browsers, users can change the permission without leaving the page.
    const {data: current} = await refetch()
    if (current?.hasPermissions) return
    if (current?.canRequest) {
      await dispatch(NotificationsService.requestPermissionsWithoutPrompt())
      await refetch()
      return
    }
    if (!(await openPermissionSettings())) {
      showSnackbar({Icon: BellOff, text: t('notifications:blockedByBrowser')})
      return
    }
    logger.logEvent(AnalyticsEvent.App_SystemSettings, {permission: 'notifications'})
  }

  return (
    <TitledScreen title={titleCase(t('userSettings:notifications'))}>
      <ZorviScrollView contentContainerStyle={styles.content}>
        <ZorviContainer maxWidth="xs">
          <NotificationSettings
            hasPermissions={data?.hasPermissions}
            onShowPrompt={() => void askForPermission()}
          />
        </ZorviContainer>
      </ZorviScrollView>
    </TitledScreen>
  )
}

const styles = StyleSheet.create({
  content: {
    paddingBottom: 100,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
})
