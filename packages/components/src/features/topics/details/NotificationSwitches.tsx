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

/** Turns notifications about new messages in this conversation on or off. */
export function NewMessagesSwitch() {
  const {t} = useTranslation()
  const threadInfo = useContext(ChatScreenContext)
  const save = useSwitchThreadNotifications(threadInfo)
  const stored = useSelector((state: NotificationsRootState) =>
    threadNewMessageNotificationsEnabledSelector(state, threadInfo.threadId, threadInfo.threadType),
  )
  const [isOn, setIsOn] = useSavedSwitch(stored, isEnabled => save('newMessages', isEnabled))
  return (
    <SwitchControl
      description={t('topics:messageNotificationsSubtitle')}
      onValue={setIsOn}
      testID="ChatDetails_NewMessages"
      title={t('topics:messageNotificationsTitle')}
      value={isOn}
    />
  )
}

export function NewMembersSwitch() {
  const {t} = useTranslation()
  const threadInfo = useContext(ChatScreenContext)
  const save = useSwitchThreadNotifications(threadInfo)
  const stored = useSelector(
    (state: NotificationsRootState) =>
      selectChatNewMemberNotificationsPerThread(state)[threadInfo.threadId] ?? false,
  )
  const [isOn, setIsOn] = useSavedSwitch(stored, isEnabled => save('newMembers', isEnabled))
  return (
    <SwitchControl
      description={t('topics:newmemberNotificationSubtitle')}
      onValue={setIsOn}
      testID="ChatDetails_NewMembers"
      title={t('topics:newmemberNotificationTitle')}
      value={isOn}
    />
  )
}
