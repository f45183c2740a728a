import {useQuery} from '@tanstack/react-query'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {HOUR, WEEK} from '@/model/time/durations'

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

const allTypes = ['announcement', 'communityThread', 'chatEvent']

/** Loads summaries of a group's topics, for users who haven't opened the group yet. */
export const useCommunityTopicsQuery = (
  communityId: string,
  types: readonly string[] = allTypes,
  userId: string,
) => {
  const logger = useLoggingService()
  return useQuery({
    enabled: communityId !== '' && userId !== '',
    gcTime: WEEK,
    queryFn: async () => {
      const {data} = await FirebaseFunctionsCallable<TopicSummary[] | null>({
        logger,
        name: 'threads-fetchTopicsForCommunity',
        payload: {communityId, types: [...types]},
      })
      return data ?? []
    },
    queryKey: ['topics', communityId, types],
    staleTime: HOUR,
  })
}
