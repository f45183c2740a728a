import {useContext} from 'react'
import {useShowSnackbar} from '../../../ui/overlays/useShowSnackbar'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {useLoggingService} from '../../analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '../../data/FirebaseFunctionsCallable'
import {useAppDispatch} from '../../store/useAppDispatch'
import {FirebaseRemoveMessage} from '../deletions'
import {ChatTexts} from '../englishTexts'
import {ACTION_DELETE_MESSAGE} from '../threadsActions'
import {ChatScreenContext} from './ChatScreenContext'

/** Deletes for everyone. The screen goes on at once and tells when it did not work. */
export const useDeleteContent = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {communityId, threadId, threadType, userId} = useContext(ChatScreenContext)

  const removeMessage = async (messageId: string) => {
    try {
      const place = {communityId, threadId, threadType}
      await FirebaseRemoveMessage({...place, logger, messageId, ownerId: userId})
      dispatch(ACTION_DELETE_MESSAGE({messageId, threadId}))
    } catch {
      showSnackbar({text: ChatTexts.deleteFailed, variant: 'danger'})
    }
  }
  const removePoll = async (pollId: string) => {
    try {
      const payload = {pollId, type: 'poll'}
      await FirebaseFunctionsCallable({logger, name: 'api-remove', payload})
    } catch (error) {
      const text = `${t('polls:deleteError')} ${t('shared:tryAgainOrContactSupport')}`
      showSnackbar({text, variant: 'danger'})
      logger.logError(error, 'error while deleting poll', {pollId})
    }
  }
  return {
    deleteMessage: (messageId: string) => void removeMessage(messageId),
    deletePoll: (pollId: string) => void removePoll(pollId),
  }
}
