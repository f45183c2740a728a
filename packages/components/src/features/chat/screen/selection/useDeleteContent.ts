import {useContext} from 'react'
import {useStore} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseRemoveMessage} from '@/model/chat/removeMessage'
import {waitAndCheckStored} from '@/model/chat/sendMessage'
import {ACTION_DELETE_MESSAGE, ClearMessage} from '@/model/chat/threadsActions'
import {AllThreadMessagesSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** Deletes a message or poll for all members. Doesn't block the screen; a failure shows a snackbar. */
export const useDeleteContent = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const store = useStore<ThreadsRootState>()
  const {t} = useTranslation()
  const {communityId, threadId, threadType, userId} = useContext(ChatScreenContext)

  const removeMessage = async (messageId: string) => {
    const isOnlyLocal = () =>
      AllThreadMessagesSelector(store.getState())[threadId]?.[messageId]?.isLocal
    // A message that is being sent must arrive first, or it would reappear after its deletion.
    if (isOnlyLocal() && !(await waitAndCheckStored(messageId)) && isOnlyLocal()) {
      dispatch(ClearMessage({messageId, threadId}))
      return
    }
    try {
      const threadInfo = {communityId, threadId, threadType}
      await FirebaseRemoveMessage({...threadInfo, logger, messageId, ownerId: userId})
      dispatch(ACTION_DELETE_MESSAGE({messageId, threadId}))
    } catch (error) {
      showSnackbar({text: t(refusalKey(error) ?? 'chats:deleteFailed'), variant: 'danger'})
    }
  }
  const removePoll = async (pollId: string) => {
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'api-remove',
        payload: {pollId, type: 'poll'},
      })
    } catch (error) {
      const text = `${t('polls:deleteError')}${textSeparator()}${t(refusalKey(error) ?? 'shared:tryAgainOrContactSupport')}`
      showSnackbar({text, variant: 'danger'})
      logger.logError(error, 'error while deleting poll', {pollId})
    }
  }
  return {
    deleteMessage: (messageId: string) => void removeMessage(messageId),
    deletePoll: (pollId: string) => void removePoll(pollId),
  }
}
