import {useQueryClient} from '@tanstack/react-query'
import {memo, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {AttachListenersForEvent, EventsFirebase} from '@/model/events/EventsFirebase'
import {type EventsRootState, selectEventAttendance} from '@/model/events/eventsSelectors'
import {useEventQuery} from '@/model/events/queries/useEventQuery'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {type NewEventCardProps, PureEventCard} from './PureEventCard'

/** An event as a list row. Memoized, because lists re-render more often than their events change. */
export const NewEventCard = memo(function NewEventCard(props: NewEventCardProps) {
  const {eventId = ''} = props
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const event = useEventQuery(eventId, true, Infinity).data?.event ?? null
  const eventAttendance = useSelector(
    (state: EventsRootState) => selectEventAttendance(state, eventId) ?? null,
  )
  const userId = useSelector(selectActiveUserId)
  const communityState = useCommunityStateQuery({communityId: event?.communityId ?? ''}).data
  const start = event?.timestamp ?? 0
  const hasLimitedPlaces = typeof event?.attendanceCapacity === 'number'

  useEffect(() => {
    if (start <= Date.now()) return
    // The waitlist and the free places depend on all RSVPs.
    if (hasLimitedPlaces) dispatch(AttachListenersForEvent(eventId))
    dispatch(EventsFirebase.AttachOwnRsvpListener(eventId, queryClient))
  }, [dispatch, eventId, hasLimitedPlaces, queryClient, start])

  return (
    <PureEventCard
      {...props}
      communityState={communityState}
      event={event}
      eventAttendance={eventAttendance}
      userId={userId}
    />
  )
})
