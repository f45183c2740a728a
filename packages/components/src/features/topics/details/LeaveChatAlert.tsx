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
  /** Leaves the screens that show the chat. */
  onLeave?: () => void
  thread?: ThreadRecord
  visible: boolean
}

/** Milliseconds until the screens that show the chat are gone: they would ask for it again. */
const screensClose = 500

export function LeaveChatAlert({onDismiss, onLeave, thread = {}, visible}: LeaveChatAlertProps) {
  const {communityId = '', threadId = '', threadType = ''} = thread
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const screen = useNavigation()
  const store = useStore<ThreadsRootState>()
  const userId = useSelector(selectActiveUserId)

  const joinedAt = () => selectThreadJoinedAtTimestamps(store.getState())[threadId] ?? 0

  const leave = async () => {
    const joinedBefore = joinedAt()
    try {
      await FirebaseLeaveConversation({communityId, logger, threadId, threadType, userId})
    } catch (error) {
      logger.logError(error, 'leaving a chat failed', {threadId, threadType})
      throw error
    }
    logger.logEvent(AnalyticsEvent.CHAT_LEFT, {threadType})
    CleanUpOneThreadListeners(threadId)
    // Whoever has gone on meanwhile stays where they are.
    if (screen.isFocused()) onLeave?.()
    if (!ThreadTypeUtils.IsPrivate(threadType)) return
    setTimeout(() => {
      // The screens that were closing may have followed the chat again.
      CleanUpOneThreadListeners(threadId)
      if (joinedAt() <= joinedBefore) {
        dispatch(ACTION_LEAVE_THREAD({threadId}))
        return
      }
      // Somebody has written meanwhile, which opens the chat again: it begins anew.
      dispatch(ACTION_REMOVE_THREAD({communityId, threadId}))
      void dispatch(LoadOneUserChatState(threadType, threadId, userId))
    }, screensClose)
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
