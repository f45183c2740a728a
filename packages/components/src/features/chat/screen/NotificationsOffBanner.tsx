import {useMutation} from '@tanstack/react-query'
import BellOff from 'lucide-react-native/icons/bell-off'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  type NotificationsRootState,
  selectIndividualChatNewMessageNotifications,
} from '@/model/notifications/notificationSelectors'
import {updateNotificationSettingsChatsNewMessagesPerThread} from '@/model/notifications/notificationSettings'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Shown in muted conversations, with a button to unmute them. */
export function NotificationsOffBanner() {
  const {t} = useTranslation()
  const showSnackbar = useShowSnackbar()
  const {communityId, threadId, threadType, userId} = useContext(ChatScreenContext)
  const isOff = useSelector(
    (state: NotificationsRootState) =>
      selectIndividualChatNewMessageNotifications(state)[threadId] === false,
  )
  const enable = useMutation({
    mutationFn: () => {
      const thread = {communityId, enabled: true, threadId, threadType, userId}
      return updateNotificationSettingsChatsNewMessagesPerThread(thread)
    },
    networkMode: 'always',
    onError: () => showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'}),
  })
  if (!isOff) return null
  return (
    <View style={styles.banner}>
      <BellOff color={NewPalette.grey[950]} size={20} />
      <ZorviTypography style={styles.text} variant="body2-regular">
        {t('chats:notificationsDisabled')}
      </ZorviTypography>
      {enable.isPending ? (
        <Spinner size="small" />
      ) : (
        <FadingPressable hitSlop={12} onPress={() => enable.mutate()} role="button">
          <ZorviTypography color={NewPalette.secondary.base} variant="body2-semibold">
            {t('shared:enable')}
          </ZorviTypography>
        </FadingPressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  banner: {
    ...ViewStyles.Row,
    borderBottomColor: NewPalette.grey[200],
    borderBottomWidth: 1,
    gap: 10,
    minHeight: 56,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: 8,
  },
  text: {flex: 1},
})
