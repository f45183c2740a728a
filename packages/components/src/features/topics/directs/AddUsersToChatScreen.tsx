import {useRoute} from '@react-navigation/native'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseUpdateGroupChat} from '@/model/chat/conversations'
import {AllThreadMembersSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_GROUP} from '@/model/chat/threadTypes'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {AddUsersToChat} from './AddUsersToChat'

export function AddUsersToChatScreen() {
  const {threadId} = useRoute<RouteOf<'AddUsersToChatScreen'>>().params
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId],
  )
  const add = async (addedUserIds: string[]) => {
    const threadType = THREAD_TYPE_GROUP
    try {
      await FirebaseUpdateGroupChat({addedUserIds, logger, threadId, threadType})
    } catch (error) {
      logger.logError(error, 'error adding members to group chat', {threadId})
      throw error
    }
    return navigation.goBack
  }
  return (
    <AddUsersToChat
      onConfirm={add}
      memberIds={Object.keys(members ?? {})}
      title={t('topics:addToChat')}
    />
  )
}
