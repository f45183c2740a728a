import {ThreadTypeUtils} from '@/model/chat/threadTypes'

/** Where the storage keeps what people send in a conversation. */
export const threadMediaFolder = ({
  communityId,
  threadId,
  threadType,
}: {
  communityId: string
  threadId: string
  threadType: string
}) =>
  ThreadTypeUtils.UsesChatCollections(threadType)
    ? `privateChats/photos/${threadId}`
    : `communities/${communityId}/threads/${threadId}`
