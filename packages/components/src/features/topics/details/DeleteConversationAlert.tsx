import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {FirebaseDeleteConversation} from '@/model/chat/conversations'
import {t} from '@/translations/translate'
import {QuestionAlert} from './QuestionAlert'

type DeleteConversationAlertProps = {
  onDelete?: () => void
  onDismiss: () => void
  thread?: ThreadRecord
  visible: boolean
}

export function DeleteConversationAlert(props: DeleteConversationAlertProps) {
  const {onDelete, onDismiss, thread = {}, visible} = props
  const logger = useLoggingService()
  const deleteTopic = async () => {
    try {
      await FirebaseDeleteConversation({logger, onDelete, thread})
    } catch (error) {
      logger.logError(error, 'deleting a topic failed', {threadId: thread.threadId})
      throw error
    }
  }
  return (
    <QuestionAlert
      body={t('topics:deleteBody')}
      confirmLabel={t('shared:delete')}
      isIrreversible
      onConfirm={deleteTopic}
      onDismiss={onDismiss}
      testID="DeleteTopic_Confirm"
      title={t('topics:deleteTitle')}
      visible={visible}
    />
  )
}
