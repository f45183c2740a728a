import {useState} from 'react'
import {useStore} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseCreateDirectChat} from '@/model/chat/conversations'
import {
  AllUserIdToDirectChatIdsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_GROUP} from '@/model/chat/threadTypes'
import {randomUuid} from '@/model/device/randomUuid'
import {useDirectChatLookup} from '@/model/members/profile/useDirectChatLookup'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {AddUsersToChat} from './AddUsersToChat'

/** Starts a chat with one or more people. An existing chat between two people is reused. */
export function NewChatScreen() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const store = useStore<ThreadsRootState>()
  const {t} = useTranslation()
  // Reused when the user retries: only one group chat is created, even if a response was lost and the
  // selection has changed since.
  const [requestId] = useState(randomUuid)
  useDirectChatLookup()

  const create = async (userIds: string[]) => {
    try {
      return await dispatch(FirebaseCreateDirectChat(userIds, logger, requestId))
    } catch (error) {
      const isDirectChat = userIds.length === 1
      logger.logError(error, 'failed to create a new direct chat', {isDirectChat})
      throw error
    }
  }
  const start = async (userIds: string[]) => {
    const [firstId = ''] = userIds
    const isDirect = userIds.length === 1
    // If the lookup hasn't loaded, the back end returns the existing chat.
    const knownId = isDirect && AllUserIdToDirectChatIdsSelector(store.getState())[firstId]
    const threadId = knownId || (await create(userIds))
    const threadType = isDirect ? THREAD_TYPE_DIRECT : THREAD_TYPE_GROUP
    return () => navigation.goToDirectChats_Chat(threadId, threadType, {replace: true})
  }
  return (
    <AddUsersToChat confirmLabel={t('shared:chat')} onConfirm={start} title={t('chats:newChat')} />
  )
}
