import {useSelector} from 'react-redux'
import type {ThreadRecord} from '../chat/chatRecords'
import {ActiveCommunityAnnouncementThreadSelector} from '../chat/threadsSelectors'
import {
  JoinedActiveThreadsSelector,
  JoinedInactiveThreadsSelector,
  selectActiveNotJoinedTopics,
  selectInactiveNotJoinedTopics,
} from '../chat/topicLists'
import {useLastVisits} from '../members/badges/lastVisits'

/** The active group's conversations, in the sections of its first tab. */
export const useTopicsState = (
  communityId: string,
  {withArchived, withInactive}: {withArchived: boolean; withInactive: boolean},
) => {
  const announcementThread = useSelector(ActiveCommunityAnnouncementThreadSelector)
  const joinedActive = useSelector(JoinedActiveThreadsSelector)
  const joinedInactive = useSelector(JoinedInactiveThreadsSelector)
  const otherActive = useSelector(selectActiveNotJoinedTopics)
  const otherInactive = useSelector(selectInactiveNotJoinedTopics)
  // Before it is known when the person was here last, nothing counts as new.
  const lastVisit = useLastVisits(communityId)?.topics ?? Infinity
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
  }
}
