import type {TopicSummary} from '@/model/chat/useCommunityTopicsQuery'

type ListedTopic = TopicSummary & {threadId: string}

export type TopicSelectionEntry = {
  checked: boolean
  /** Was joined before the step. */
  joined: boolean
  topic: ListedTopic
}

const tickedAtFirst = 6

export const threeMonthsBefore = (time: number) => {
  const date = new Date(time)
  const day = date.getDate()
  date.setMonth(date.getMonth() - 3)
  // A month that is too short ends on its last day.
  if (date.getDate() !== day) date.setDate(0)
  return date.getTime()
}

/** The member's own topics, then those that are always offered or that something happens in. */
export const buildTopicSelection = (
  topics: readonly TopicSummary[],
  activeSince: number,
): TopicSelectionEntry[] => {
  const listed = topics.filter((topic): topic is ListedTopic => Boolean(topic.threadId))
  const offered = listed.filter(
    ({creationTimestamp = 0, joined, lastMessageAt = 0, threadSubType}) =>
      !joined &&
      (Boolean(threadSubType) || Math.max(creationTimestamp, lastMessageAt) >= activeSince),
  )
  return [...listed.filter(({joined}) => joined), ...offered].map((topic, index) => ({
    checked: Boolean(topic.joined) || index < tickedAtFirst,
    joined: Boolean(topic.joined),
    topic,
  }))
}
