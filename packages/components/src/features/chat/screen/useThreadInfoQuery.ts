import {useQuery, useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {MINUTE} from '@/model/time/durations'

const ThreadInfoQueryKey = (userId: string, threadId: string) =>
  ['threads-fetchThreadInfo', userId, threadId] as const

type ThreadInfoResult = {hasPermission: boolean; threadType: string}

/** Looks up the type of a conversation that isn't in the store, and whether the user may see it. */
export const useThreadInfoQuery = ({
  isKnown,
  threadId,
  userId,
}: {
  isKnown: boolean
  threadId: string
  userId: string
}) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()

  // Removes the result once the conversation is in the store: it would be outdated if the conversation is
  // removed later.
  useEffect(() => {
    if (isKnown) queryClient.removeQueries({queryKey: ThreadInfoQueryKey(userId, threadId)})
  }, [isKnown, queryClient, threadId, userId])

  return useQuery({
    enabled: !isKnown && threadId !== '' && userId !== '',
    queryFn: async () => {
      const {data} = await FirebaseFunctionsCallable<ThreadInfoResult>({
        logger,
        name: 'threads-fetchThreadInfo',
        payload: {threadId},
      })
      return data
    },
    queryKey: ThreadInfoQueryKey(userId, threadId),
    staleTime: 5 * MINUTE,
  })
}
