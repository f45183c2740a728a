/** Waits for the topics area: no group has topics yet. */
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
