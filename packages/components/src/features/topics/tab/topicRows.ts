import type {ThreadRecord} from '@/model/chat/chatRecords'
import type {TopicsState} from './useTopicsState'

export const TopicsSectionId = {
  ANNOUNCEMENTS: 'announcements',
  JOINED: 'joined',
  NEW: 'new',
  NOT_JOINED: 'notJoined',
} as const
export type TopicsSectionId = (typeof TopicsSectionId)[keyof typeof TopicsSectionId]

export type TopicRow =
  | {key: string; kind: 'showMore'; section: TopicsSectionId}
  | {key: string; kind: 'start'}
  | {key: string; kind: 'title'; section: TopicsSectionId}
  | {key: string; kind: 'thread'; position: number; section: TopicsSectionId; thread: ThreadRecord}

type RowOptions = {
  /** Shows an entry to start a topic. */
  hasStartEntry: boolean
  withArchived: boolean
  withInactive: boolean
}

/** Lists the tab's sections with their titles and buttons. */
export const listTopicRows = (
  topics: TopicsState,
  {hasStartEntry, withArchived, withInactive}: RowOptions,
): TopicRow[] => {
  const {ANNOUNCEMENTS, JOINED, NEW, NOT_JOINED} = TopicsSectionId
  const {announcementThread, joinedTopics, newTopics, notJoinedTopics} = topics
  const list = (section: TopicsSectionId, threads: readonly ThreadRecord[]): TopicRow[] =>
    threads.map((thread, index) => ({
      key: thread.threadId ?? '',
      kind: 'thread',
      position: index + 1,
      section,
      thread,
    }))
  const title = (section: TopicsSectionId): TopicRow => ({key: section, kind: 'title', section})
  const start = (isHere: boolean): TopicRow[] =>
    hasStartEntry && isHere ? [{key: 'start', kind: 'start'}] : []
  const showMore = (section: TopicsSectionId, count: number, isShown: boolean): TopicRow[] =>
    count > 0 && !isShown ? [{key: `more ${section}`, kind: 'showMore', section}] : []

  const hasJoined = joinedTopics.length > 0
  const hasOthers = notJoinedTopics.length > 0 || topics.inactiveNotJoinedTopicCount > 0
  return [
    ...start(topics.totalThreadCount === 0),
    // The conversation can't be opened until the group's record has loaded.
    ...(announcementThread.threadId ? list(ANNOUNCEMENTS, [announcementThread]) : []),
    ...(newTopics.length > 0 ? [title(NEW), ...list(NEW, newTopics)] : []),
    ...(hasJoined ? [title(JOINED), ...start(true), ...list(JOINED, joinedTopics)] : []),
    ...(hasJoined ? showMore(JOINED, topics.inactiveJoinedTopicCount, withInactive) : []),
    ...(hasOthers ? [title(NOT_JOINED), ...start(!hasJoined)] : []),
    ...list(NOT_JOINED, notJoinedTopics),
    ...showMore(NOT_JOINED, topics.inactiveNotJoinedTopicCount, withArchived),
  ]
}
