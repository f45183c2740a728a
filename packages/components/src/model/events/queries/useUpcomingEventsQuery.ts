import {useQuery} from '@tanstack/react-query'
import {useState} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {HOUR, MINUTE} from '@/model/time/durations'
import {EventsFirebase} from '../EventsFirebase'

/** A group's events that start after the component was mounted. @public */
export const useUpcomingEventsQuery = (communityId: string, enabled: boolean) => {
  const logger = useLoggingService()
  const [startTimestamp] = useState(() => Date.now())
  return useQuery({
    enabled: enabled && communityId !== '',
    gcTime: HOUR,
    queryFn: () => EventsFirebase.FetchAllCommunityEvents({communityId, logger, startTimestamp}),
    queryKey: ['upcomingCommunityEvents', communityId, startTimestamp],
    staleTime: 10 * MINUTE,
  })
}
