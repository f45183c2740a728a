import {useInfiniteQuery} from '@tanstack/react-query'
import {useState} from 'react'
import {useSelector} from 'react-redux'
import type {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {
  type CommunitiesRootState,
  selectCommunityMetadata,
} from '@/model/groups/communitiesSelectors'
import {addMonths} from '@/model/time/dates'
import {HOUR, MINUTE} from '@/model/time/durations'
import type {EventRecord} from '../eventRecords'
import {useFetchEventList} from './useFetchEventList'

const batchSize = 50

export type CommunityEventsPage = {
  /** the earliest first */
  events: EventRecord[]
  /** where the next older page ends; null when there is none */
  firstTimestamp: number | null
  isInitialPage: boolean
  lastTimestamp?: number
}

type PageParam =
  {prevTimestampEnd: number} | {timestampRangeEnd: number; timestampRangeStart: number}

export const CommunityEventsQueryKey = (communityId: string) =>
  ['communityEvents', communityId] as const

/** All upcoming events are loaded at once, so the range ends in the far future. */
const initialRange = () => {
  const now = Date.now()
  return {timestampRangeEnd: addMonths(now, 1200), timestampRangeStart: addMonths(now, -2)}
}

/** A group's recent and upcoming events, followed by older ones page by page. */
export const useCommunityEventsQuery = ({
  communityId,
  enabled = true,
}: {
  communityId: string
  enabled?: boolean
}) => {
  const fetchEventList = useFetchEventList()
  const createdAt = useSelector(
    (state: CommunitiesRootState) =>
      selectCommunityMetadata(state)[communityId]?.creationTimestamp ?? 0,
  )
  const [initialPageParam] = useState<PageParam>(initialRange)

  const payload = {communityId, type: 'communityEvents'} as const

  return useInfiniteQuery<
    CommunityEventsPage,
    FirebaseFunctionsError,
    {pages: CommunityEventsPage[]},
    ReturnType<typeof CommunityEventsQueryKey>,
    PageParam
  >({
    enabled: enabled && communityId !== '',
    gcTime: HOUR,
    getNextPageParam: ({events, firstTimestamp, isInitialPage}) => {
      if (!isInitialPage && events.length < batchSize) return null
      return firstTimestamp && firstTimestamp > createdAt
        ? {prevTimestampEnd: firstTimestamp}
        : null
    },
    initialPageParam,
    queryFn: async ({pageParam}) => {
      if ('prevTimestampEnd' in pageParam) {
        const events = await fetchEventList({
          ...payload,
          batchSize,
          endTimestamp: pageParam.prevTimestampEnd,
        })
        const isLast = events.length !== batchSize
        const firstTimestamp = isLast ? null : (events[0]?.timestamp ?? Date.now())
        return {events, firstTimestamp, isInitialPage: false}
      }
      const {timestampRangeEnd, timestampRangeStart} = pageParam
      return {
        events: await fetchEventList(
          {...payload, endTimestamp: timestampRangeEnd, startTimestamp: timestampRangeStart},
          communityId,
        ),
        firstTimestamp: timestampRangeStart,
        isInitialPage: true,
        lastTimestamp: timestampRangeEnd,
      }
    },
    queryKey: CommunityEventsQueryKey(communityId),
    staleTime: 5 * MINUTE,
  })
}
