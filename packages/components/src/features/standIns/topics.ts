import type {LoggingService} from '../analytics/LoggingService'

/** Waits for the chat areas: no group has topics yet. */

export type TopicSummary = {
  creationTimestamp?: number
  heroImageUrl?: string
  joined?: boolean
  lastMessageAt?: number
  memberCount?: number
  name?: string
  notes?: string
  threadId?: string
  threadSubType?: string
}

const noTopics: {data: TopicSummary[]; isFetched: boolean; isLoading: boolean} = {
  data: [],
  isFetched: true,
  isLoading: false,
}
export const useCommunityTopicsQuery = (
  _communityId: string,
  _types: readonly string[],
  _userId: string,
) => noTopics

export const FirebaseJoinConversation = async (
  _userId: string,
  _communityId: string,
  _threadId: string,
  _threadType: string,
): Promise<void> => undefined

export const FirebaseLeaveConversation = async (_topic: {
  communityId: string
  logger: LoggingService
  threadId: string
  threadType: string
  userId: string
}): Promise<void> => undefined
