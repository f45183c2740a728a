import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseUpdateGroupChat} from '@/model/chat/conversations'
import {FirebaseUpdateThread} from '../editor/FirebaseUpdateThread'
import {type CreatedTopic, useCreateTopic} from '../editor/useCreateTopic'
import {CreateTopicFlowContext} from './CreateTopicFlowContext'

/** Creates the drafted topic, then stores its image with a separate update. */
export const usePostTopic = () => {
  const logger = useLoggingService()
  const createTopic = useCreateTopic()
  const userId = useSelector(selectActiveUserId)
  const [{chatImage, chatName, isPrivate, message, requestId, roleIds}] =
    useContext(CreateTopicFlowContext)

  const storePicture = (topic: CreatedTopic, name: string) =>
    isPrivate
      ? FirebaseUpdateGroupChat({...topic, chatImageUrl: chatImage, logger})
      : FirebaseUpdateThread({...topic, imageUrl: chatImage, logger, name, notes: '', userId})

  return async () => {
    const title = chatName.trim()
    const topic = await createTopic({isPrivate, message, requestId, roleIds, title})
    if (!chatImage || topic.hasOtherVisibility) return topic
    try {
      await storePicture(topic, title)
    } catch (error) {
      // The topic exists, and its image can be added later.
      logger.logError(error, 'storing a new topic’s picture failed', {threadId: topic.threadId})
    }
    return topic
  }
}
