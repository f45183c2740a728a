import {useQuery, useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {MINUTE} from '@/model/time/durations'

const ThreadInfoQueryKey = (userId: string, threadId: string) =>
  ['threads-fetchThreadInfo', userId, threadId] as const

type ThreadInfoResult = {hasPermission: boolean; threadType: string}

/** What a conversation is that the device does not hold, and whether the person may see it. */
export const useThreadInfoQuery = ({
  isHeld,
  threadId,
  userId,
}: {
  isHeld: boolean
  threadId: string
  userId: string
}) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()

  // Once the device holds it, an earlier answer is out of date, and would be wrong when it goes again.
  useEffect(() => {
    if (isHeld) queryClient.removeQueries({queryKey: ThreadInfoQueryKey(userId, threadId)})
  }, [isHeld, queryClient, threadId, userId])

  return useQuery({
    enabled: !isHeld && threadId !== '' && userId !== '',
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
