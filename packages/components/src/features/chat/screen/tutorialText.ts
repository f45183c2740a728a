import type {ThreadRecord} from '@/model/chat/chatRecords'
import {
  ChatSubType,
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_COMMUNITY_V2,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_SUPPORT,
  ThreadTypeUtils,
} from '@/model/chat/threadTypes'
import {t} from '@/translations/translate'

const topicTypes: readonly string[] = [
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_COMMUNITY_V2,
]

/** The introduction of a conversation; '' if it has none. */
export const tutorialText = (
  {name = '', ownerId, threadSubType, threadType = ''}: ThreadRecord,
  {isAdmin, userId}: {isAdmin: boolean; userId: string},
) => {
  if (ThreadTypeUtils.IsEvent(threadType)) return t('topics:eventChatTutorialText')
  if (threadType === THREAD_TYPE_ANNOUNCEMENT) {
    return t(isAdmin ? 'topics:adminTutorialTextOne' : 'topics:adminTutorialTextTwo')
  }
  if (threadType === THREAD_TYPE_SUPPORT) return t('topics:privateChatTutorialText')
  if (threadType === THREAD_TYPE_DIRECT) return t('topics:directChatTutorialText', {name})
  if (!topicTypes.includes(threadType)) return ''
  if (threadSubType === ChatSubType.PRIVATE) return t('topics:chatCommunityPrivateText', {name})
  return t(ownerId === userId ? 'topics:chatTutorialTextOne' : 'topics:chatTutorialTextTwo', {name})
}
