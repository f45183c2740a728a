import {useNavigation} from '@react-navigation/native'
import {useSelector, useStore} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {LoadOneUserChatState} from '@/model/chat/ChatFirebase'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {FirebaseLeaveConversation} from '@/model/chat/participation'
import {ACTION_LEAVE_THREAD, ACTION_REMOVE_THREAD} from '@/model/chat/threadsActions'
import {selectThreadJoinedAtTimestamps, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {CleanUpOneThreadListeners} from '@/model/data/database/Listeners'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {QuestionAlert} from './QuestionAlert'

type LeaveChatAlertProps = {
  onDismiss: () => void
  /** Closes the screens that show the chat. */
  onLeave?: () => void
  thread?: ThreadRecord
  visible: boolean
}

/**
 * Milliseconds until the screens that show the chat are closed. If the chat were removed from the store
 * earlier, they would load it again.
 */
const screenCloseDelay = 500

export function LeaveChatAlert({onDismiss, onLeave, thread = {}, visible}: LeaveChatAlertProps) {
  const {communityId = '', threadId = '', threadType = ''} = thread
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const screen = useNavigation()
  const store = useStore<ThreadsRootState>()
  const userId = useSelector(selectActiveUserId)

  const getJoinedAt = () => selectThreadJoinedAtTimestamps(store.getState())[threadId] ?? 0

  const leave = async () => {
    const joinedBefore = getJoinedAt()
    try {
      await FirebaseLeaveConversation({communityId, logger, threadId, threadType, userId})
    } catch (error) {
      logger.logError(error, 'leaving a chat failed', {threadId, threadType})
      throw error
    }
    logger.logEvent(AnalyticsEvent.CHAT_LEFT, {threadType})
    CleanUpOneThreadListeners(threadId)
    // Doesn't navigate if the user has already opened another screen.
    if (screen.isFocused()) onLeave?.()
    if (!ThreadTypeUtils.IsPrivate(threadType)) return
    setTimeout(() => {
      // The closing screens may have attached their listeners again.
      CleanUpOneThreadListeners(threadId)
      if (getJoinedAt() <= joinedBefore) {
        dispatch(ACTION_LEAVE_THREAD({threadId}))
        return
      }
      // A new message has added the user to the chat again: reloads it from that time on.
      dispatch(ACTION_REMOVE_THREAD({communityId, threadId}))
      void dispatch(LoadOneUserChatState(threadType, threadId, userId))
    }, screenCloseDelay)
  }
  return (
    <QuestionAlert
      body={t('topics:leaveBody')}
      confirmLabel={t('topics:leave')}
      onConfirm={leave}
      onDismiss={onDismiss}
      testID="LeaveChat_Confirm"
      title={t('topics:leaveTitle')}
      visible={visible}
    />
  )
}
