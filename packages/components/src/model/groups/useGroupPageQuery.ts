import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, WEEK} from '@/model/time/durations'

export type GroupPageEvent = {
  /** The path of the event's page. */
  deepLink?: string
  host?: {image?: string; name?: string}
  id: string
  image?: string
  name?: string
  rsvpCount?: number
  timestamp?: number
}
export type GroupPageData = {events?: GroupPageEvent[]}

const GroupPageQueryKey = (communityId: string) => ['groupPage', communityId] as const

export const useGroupPageQuery = (communityId: string) =>
  useApiFetchQuery<GroupPageData>(
    {communityId, type: 'groupPage'},
    {
      enabled: communityId !== '',
      gcTime: WEEK,
      queryKey: GroupPageQueryKey(communityId),
      staleTime: 2 * MINUTE,
    },
  )
