import {useQuery} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {fetchIsParticipant} from '@/model/chat/participation'
import {AllThreadJoinStatesSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'

type Place = {communityId: string; threadId: string; threadType: string; userId: string}

/**
 * Whether the person takes part; absent until it is known. The device holds only what people have
 * joined or left, so for anything else it asks.
 */
export const useTakesPart = (place: Place): boolean | undefined => {
  const {threadId, threadType, userId} = place
  const isJoined = useSelector(
    (state: ThreadsRootState): boolean | undefined => AllThreadJoinStatesSelector(state)[threadId],
  )
  const {data} = useQuery({
    enabled: isJoined === undefined && threadType !== '' && userId !== '',
    queryFn: () => fetchIsParticipant(place),
    queryKey: ['threadMembership', userId, threadId],
  })
  return isJoined ?? data
}
