import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  type NotificationsRootState,
  selectChatNewMemberNotificationsPerThread,
  threadNewMessageNotificationsEnabledSelector,
} from '@/model/notifications/notificationSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {useSavedSwitch} from '@/ui/forms/useSavedSwitch'
import {useSwitchThreadNotifications} from './useSwitchThreadNotifications'

/** Whether the person hears of each new message in the conversation of the screen. */
export function NewMessagesSwitch() {
  const {t} = useTranslation()
  const place = useContext(ChatScreenContext)
  const save = useSwitchThreadNotifications(place)
  const stored = useSelector((state: NotificationsRootState) =>
    threadNewMessageNotificationsEnabledSelector(state, place.threadId, place.threadType),
  )
  const [isOn, flip] = useSavedSwitch(stored, isWanted => save('newMessages', isWanted))
  return (
    <SwitchControl
      description={t('topics:messageNotificationsSubtitle')}
      onValue={flip}
      testID="ChatDetails_NewMessages"
      title={t('topics:messageNotificationsTitle')}
      value={isOn}
    />
  )
}

export function NewMembersSwitch() {
  const {t} = useTranslation()
  const place = useContext(ChatScreenContext)
  const save = useSwitchThreadNotifications(place)
  const stored = useSelector(
    (state: NotificationsRootState) =>
      selectChatNewMemberNotificationsPerThread(state)[place.threadId] ?? false,
  )
  const [isOn, flip] = useSavedSwitch(stored, isWanted => save('newMembers', isWanted))
  return (
    <SwitchControl
      description={t('topics:newmemberNotificationSubtitle')}
      onValue={flip}
      testID="ChatDetails_NewMembers"
      title={t('topics:newmemberNotificationTitle')}
      value={isOn}
    />
  )
}
