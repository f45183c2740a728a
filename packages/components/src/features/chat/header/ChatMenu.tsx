import {useMutation} from '@tanstack/react-query'
import Bell from 'lucide-react-native/icons/bell'
import BellOff from 'lucide-react-native/icons/bell-off'
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical'
import LogOut from 'lucide-react-native/icons/log-out'
import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseRemoveUserFromGroupChat} from '@/model/chat/participation'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {threadNewMessageNotificationsEnabledSelector} from '@/model/notifications/notificationSelectors'
import {updateNotificationSettingsChatsNewMessagesPerThread} from '@/model/notifications/notificationSettings'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** The menu of conversations without a settings screen: chats of events and benefits. */
export function ChatMenu() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {communityId, threadId, threadType, userId} = useContext(ChatScreenContext)
  const [isOpen, open, close] = useZorviDialogState()
  const areNotificationsOn = useSelector((state: RootState) =>
    threadNewMessageNotificationsEnabledSelector(state, threadId, threadType),
  )

  const switchNotifications = useMutation({
    mutationFn: (enabled: boolean) => {
      const thread = {communityId, enabled, threadId, threadType, userId}
      return updateNotificationSettingsChatsNewMessagesPerThread(thread)
    },
    networkMode: 'always',
    onError: () => showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'}),
    onSuccess: (_, enabled) => {
      const {CHAT_NOTIFICATIONS_OPT_IN, CHAT_NOTIFICATIONS_OPT_OUT} = AnalyticsEvent
      logger.logEvent(enabled ? CHAT_NOTIFICATIONS_OPT_IN : CHAT_NOTIFICATIONS_OPT_OUT, {
        threadType,
      })
    },
  })
  const leave = () => {
    FirebaseRemoveUserFromGroupChat(threadId, userId, logger).catch(() =>
      showSnackbar({text: t('chats:leaveFailed'), variant: 'danger'}),
    )
    navigation.goBack()
  }
  return (
    <>
      <SimpleIconButton
        Icon={EllipsisVertical}
        accessibilityLabel={t('shared:more')}
        onPress={open}
        size={24}
      />
      <ZorviListMenu
        items={[
          {
            Icon: areNotificationsOn ? BellOff : Bell,
            label: areNotificationsOn ? t('chats:mute') : t('chats:unmute'),
            onPress: () => switchNotifications.mutate(!areNotificationsOn),
          },
          {Icon: LogOut, label: t('chats:leaveChat'), onPress: leave},
        ]}
        onDismiss={close}
        visible={isOpen}
      />
    </>
  )
}
