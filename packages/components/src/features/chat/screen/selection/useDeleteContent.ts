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

/** Deletes for everyone. The screen goes on at once and tells when it did not work. */
export const useDeleteContent = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const store = useStore<ThreadsRootState>()
  const {t} = useTranslation()
  const {communityId, threadId, threadType, userId} = useContext(ChatScreenContext)

  const removeMessage = async (messageId: string) => {
    const isHereAlone = () =>
      AllThreadMessagesSelector(store.getState())[threadId]?.[messageId]?.isLocal
    // Deleted while it is on its way, it would arrive afterwards.
    if (isHereAlone() && !(await waitAndCheckStored(messageId)) && isHereAlone()) {
      dispatch(ClearMessage({messageId, threadId}))
      return
    }
    try {
      const place = {communityId, threadId, threadType}
      await FirebaseRemoveMessage({...place, logger, messageId, ownerId: userId})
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
