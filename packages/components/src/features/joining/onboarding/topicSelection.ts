import type {TopicSummary} from '@/model/chat/useCommunityTopicsQuery'

type TopicWithId = TopicSummary & {threadId: string}

export type TopicSelectionEntry = {
  checked: boolean
  /** Whether the user had joined it before this step. */
  joined: boolean
  topic: TopicWithId
}

const preselectedCount = 6

export const threeMonthsBefore = (time: number) => {
  const date = new Date(time)
  const day = date.getDate()
  date.setMonth(date.getMonth() - 3)
  // If the month is too short, setMonth overflows into the next one. Day 0 is the last day before it.
  if (date.getDate() !== day) date.setDate(0)
  return date.getTime()
}

/** The user's topics, then those with a subtype, such as "general", and those with recent activity. */
export const buildTopicSelection = (
  topics: readonly TopicSummary[],
  activeSince: number,
): TopicSelectionEntry[] => {
  const topicsWithId = topics.filter((topic): topic is TopicWithId => Boolean(topic.threadId))
  const offered = topicsWithId.filter(
    ({creationTimestamp = 0, joined, lastMessageAt = 0, threadSubType}) =>
      !joined &&
      (Boolean(threadSubType) || Math.max(creationTimestamp, lastMessageAt) >= activeSince),
  )
  return [...topicsWithId.filter(({joined}) => joined), ...offered].map((topic, index) => ({
    checked: Boolean(topic.joined) || index < preselectedCount,
    joined: Boolean(topic.joined),
    topic,
  }))
}
