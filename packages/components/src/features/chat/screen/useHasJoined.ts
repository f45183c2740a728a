import {useQuery} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {fetchIsParticipant} from '@/model/chat/participation'
import {AllThreadJoinStatesSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'

type ThreadInfo = {communityId: string; threadId: string; threadType: string; userId: string}

/**
 * Whether the user has joined the conversation; undefined until loaded. The store contains only conversations
 * that the user has joined or left, so others are looked up.
 */
export const useHasJoined = (threadInfo: ThreadInfo): boolean | undefined => {
  const {threadId, threadType, userId} = threadInfo
  const isJoined = useSelector(
    (state: ThreadsRootState): boolean | undefined => AllThreadJoinStatesSelector(state)[threadId],
  )
  const {data} = useQuery({
    enabled: isJoined === undefined && threadType !== '' && userId !== '',
    queryFn: () => fetchIsParticipant(threadInfo),
    queryKey: ['threadMembership', userId, threadId],
  })
  return isJoined ?? data
}
