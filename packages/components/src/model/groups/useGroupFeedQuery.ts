import {useInfiniteQuery} from '@tanstack/react-query'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {MINUTE, WEEK} from '@/model/time/durations'

/** An activity in a group, as the back end describes it. */
export type GroupFeedItem = {
  /** `link` is a path of the app or a URL; `profileViewer` opens a list of users instead. */
  action?: {link?: string; profileViewer?: {label?: string; userIds?: string[]}}
  id: string
  markdown?: string
  smallVisual?: {
    /** a name from the icon set, such as "PartyPopper" */
    iconName?: string
    media?: {url?: string}
    style?: {borderRadius?: number; height?: number; width?: number}
  }
  type: string
  updatedAt: number
}

export type GroupFeedPage = {
  items?: GroupFeedItem[]
  /** The start of the next page; absent on the last one. */
  nextPageParam?: number | null
}

const emptyPage: GroupFeedPage = {}

const GroupFeedQueryKey = (communityId: string) => ['groupFeed', communityId] as const

export const useGroupFeedQuery = (communityId: string) => {
  const logger = useLoggingService()
  return useInfiniteQuery({
    enabled: communityId !== '',
    gcTime: WEEK,
    getNextPageParam: ({nextPageParam}: GroupFeedPage) => nextPageParam,
    initialPageParam: undefined as number | null | undefined,
    queryFn: async ({pageParam}) => {
      const {data} = await FirebaseFunctionsCallable<GroupFeedPage | null>({
        logger,
        name: 'api-fetch',
        payload: {
          communityId,
          type: 'groupFeed',
          ...(typeof pageParam === 'number' && {pageParam}),
        },
      })
      return data ?? emptyPage
    },
    queryKey: GroupFeedQueryKey(communityId),
    staleTime: 5 * MINUTE,
  })
}
