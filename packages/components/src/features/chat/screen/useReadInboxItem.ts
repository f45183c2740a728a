import {useContext, useEffect} from 'react'
import {ChatScreenContext} from '../../../model/chat/ChatScreenContext'
import {THREAD_TYPE_COMMUNITY, ThreadTypeUtils} from '../../../model/chat/threadTypes'
import {useReadInboxNotificationMutation} from '../../../model/notifications/inbox/useReadInboxNotificationMutation'

/** Whoever has the conversation open needs no news of it in the inbox. */
export const useReadInboxItem = () => {
  const {threadId, threadType, userId} = useContext(ChatScreenContext)
  const {mutate: read} = useReadInboxNotificationMutation({userId})
  const hasItem = threadType === THREAD_TYPE_COMMUNITY || ThreadTypeUtils.IsFeatureBased(threadType)
  useEffect(() => {
    if (hasItem) read({notificationId: `thread_${threadId}`})
  }, [hasItem, read, threadId])
}
