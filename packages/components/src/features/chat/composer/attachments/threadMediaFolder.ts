import {ThreadTypeUtils} from '@/model/chat/threadTypes'

/** The storage path for media sent in a conversation. */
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
