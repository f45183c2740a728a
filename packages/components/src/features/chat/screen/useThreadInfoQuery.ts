import {useQuery} from '@tanstack/react-query'
import {useLoggingService} from '../../analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '../../data/FirebaseFunctionsCallable'

const MINUTE = 60_000

type ThreadInfoResult = {hasPermission: boolean; threadType: string}

/** What a conversation is that the device does not hold, and whether the person may see it. */
export const useThreadInfoQuery = ({
  enabled,
  threadId,
  userId,
}: {
  enabled: boolean
  threadId: string
  userId: string
}) => {
  const logger = useLoggingService()
  return useQuery({
    enabled: enabled && threadId !== '' && userId !== '',
    queryFn: async () => {
      const {data} = await FirebaseFunctionsCallable<ThreadInfoResult>({
        logger,
        name: 'threads-fetchThreadInfo',
        payload: {threadId},
      })
      return data
    },
    queryKey: ['threads-fetchThreadInfo', userId, threadId],
    staleTime: 5 * MINUTE,
  })
}
