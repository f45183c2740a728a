import {useState} from 'react'
import {useSelector, useStore} from 'react-redux'
import {
  selectCommunityImpressionMetricsLoaded,
  TopicsScreenLastViewedTimestampSelector,
} from '@/model/analytics/userEventsSelectors'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {ActiveCommunityAnnouncementThreadSelector} from '@/model/chat/threadsSelectors'
import {
  JoinedActiveThreadsSelector,
  JoinedInactiveThreadsSelector,
  selectActiveNotJoinedTopics,
  selectInactiveNotJoinedTopics,
} from '@/model/chat/topicLists'
import type {RootState} from '@/model/store/RootState'

/** The time of the previous visit; doesn't change while the list is mounted. */
const useLastVisit = (communityId: string) => {
  const store = useStore<RootState>()
  const isLoaded = useSelector(selectCommunityImpressionMetricsLoaded)[communityId] === true
  const [lastVisit, setLastVisit] = useState<number>()
  if (isLoaded && lastVisit === undefined) {
    setLastVisit(TopicsScreenLastViewedTimestampSelector(store.getState()))
  }
  // Until it has loaded, no topic counts as new.
  return lastVisit ?? Infinity
}

/** The active group's conversations, by section of the tab. */
export const useTopicsState = (
  communityId: string,
  {withArchived, withInactive}: {withArchived: boolean; withInactive: boolean},
) => {
  const announcementThread = useSelector(ActiveCommunityAnnouncementThreadSelector)
  const joinedActive = useSelector(JoinedActiveThreadsSelector)
  const joinedInactive = useSelector(JoinedInactiveThreadsSelector)
  const otherActive = useSelector(selectActiveNotJoinedTopics)
  const otherInactive = useSelector(selectInactiveNotJoinedTopics)
  const lastVisit = useLastVisit(communityId)
  const isNew = ({creationTimestamp = 0, threadSubType}: ThreadRecord) =>
    !threadSubType && creationTimestamp > lastVisit
  return {
    announcementThread,
    inactiveJoinedTopicCount: joinedInactive.length,
    inactiveNotJoinedTopicCount: otherInactive.length,
    joinedTopics: withInactive ? [...joinedActive, ...joinedInactive] : joinedActive,
    newTopics: otherActive.filter(isNew),
    notJoinedTopics: [
      ...otherActive.filter(topic => !isNew(topic)),
      ...(withArchived ? otherInactive : []),
    ],
    totalThreadCount: [joinedActive, joinedInactive, otherActive, otherInactive].flat().length,
  }
}

export type TopicsState = ReturnType<typeof useTopicsState>
