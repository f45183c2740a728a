/*
 * Offers muting, leaving and deleting for one conversation, depending on its type and the user's
 * relation to it. The parent passes an id and a visible flag, and a local copy of the id selects
 * the thread, join state and notification setting from the store. Muting acts directly, while
 * leaving and deleting first open a confirmation dialog. The dialogs are siblings of the menu, so
 * they outlive its closing.
 */
import Bell from 'lucide-react-native/icons/bell'
import BellOff from 'lucide-react-native/icons/bell-off'
import LogOut from 'lucide-react-native/icons/log-out'
import Trash from 'lucide-react-native/icons/trash'
import {useState} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {AllThreadJoinStatesSelector, AllThreadsSelector} from '@/model/chat/threadsSelectors'
import {
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_SUPPORT,
  ThreadTypeUtils,
} from '@/model/chat/threadTypes'
import {threadNewMessageNotificationsEnabledSelector} from '@/model/notifications/notificationSelectors'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {DeleteConversationAlert} from '../details/DeleteConversationAlert'
import {LeaveChatAlert} from '../details/LeaveChatAlert'
import {useSwitchThreadNotifications} from '../details/useSwitchThreadNotifications'

type TopicContextMenuProps = {
  communityId: string
  onClose: () => void
  /**
   * May be empty while no menu is open.
   */
  threadId: string
  visible: boolean
}

/** Milliseconds until the menu has closed and a dialog can open. */
const menuCloseDelay = 100

/** The menu of a conversation in the list, opened by a long press. */
export function TopicContextMenu({communityId, onClose, visible, ...props}: TopicContextMenuProps) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  // Keeps the id while the menu closes and its dialogs are open.
  const [threadId, setThreadId] = useState(props.threadId)
  // Setting state during render makes React render again at once with the new id, and the
  // comparison prevents a loop. With 'a', then '', then 'b' as props, the state is 'a', 'a', 'b'.
  if (props.threadId && props.threadId !== threadId) setThreadId(props.threadId)
  const [isLeaving, askToLeave, stopLeaving] = useZorviDialogState()
  const [isDeleting, askToDelete, stopDeleting] = useZorviDialogState()

  const userId = useSelector(selectActiveUserId)
  const thread = useSelector((state: RootState) => AllThreadsSelector(state)[threadId])
  // No thread is found before the first menu opens, as the id is still empty. The defaults let the
  // hooks below run regardless, which they must on each render.
  const {name = '', ownerId, threadType = ''} = thread ?? {}
  const hasJoined = useSelector((state: RootState) => AllThreadJoinStatesSelector(state)[threadId])
  const areNotificationsOn = useSelector((state: RootState) =>
    threadNewMessageNotificationsEnabledSelector(state, threadId, threadType),
  )
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  const switchNotifications = useSwitchThreadNotifications({communityId, threadId, threadType})

  const isAnnouncements = threadType === THREAD_TYPE_ANNOUNCEMENT
  // All members receive announcements without joining them.
  const isJoined = hasJoined || isAnnouncements || ThreadTypeUtils.IsPrivate(threadType)
  // A private chat counts as joined and can be left. Announcements and support chats can be muted
  // once joined, but not left.
  const canLeave = isJoined && !isAnnouncements && threadType !== THREAD_TYPE_SUPPORT
  // The type is tested first, so being an admin or the owner matters for community topics alone.
  const canDelete = threadType === THREAD_TYPE_COMMUNITY && (isAdmin || ownerId === userId)
  // Handles its own failure, because the menu entry discards the promise and nobody else would see
  // the rejection. The new value is the opposite of the one last rendered.
  const toggleNotifications = async () => {
    try {
      await switchNotifications('newMessages', !areNotificationsOn)
    } catch (error) {
      logger.logError(error, 'error updating new message notifications', {threadId})
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
  }
  // Entries that don't apply are left in the array as falsy values. For a community topic that the
  // user hasn't joined, doesn't own and doesn't administer, no entry remains, and
  // `items.some(Boolean)` keeps the menu from opening empty.
  const items = [
    isJoined && {
      Icon: areNotificationsOn ? BellOff : Bell,
      key: 'notifications',
      label: areNotificationsOn ? t('topics:mute') : t('topics:unmute'),
      onPress: () => void toggleNotifications(),
    },
    canLeave && {
      Icon: LogOut,
      key: 'leave',
      label: t('topics:leaveQuietly'),
      // By the time the timer fires, the parent may have cleared its id; the dialog still gets the
      // right thread from the copy in state.
      onPress: () => setTimeout(askToLeave, menuCloseDelay),
    },
    canDelete && {
      Icon: Trash,
      key: 'delete',
      label: t('topics:deleteThisTopic'),
      onPress: () => setTimeout(askToDelete, menuCloseDelay),
      subLabel: t('topics:onlyAdmins'),
    },
  ]
  return (
    <>
      <ZorviListMenu
        items={items}
        onDismiss={onClose}
        title={name}
        visible={visible && items.some(Boolean)}
      />
      <LeaveChatAlert onDismiss={stopLeaving} thread={thread} visible={isLeaving} />
      <DeleteConversationAlert onDismiss={stopDeleting} thread={thread} visible={isDeleting} />
    </>
  )
}
