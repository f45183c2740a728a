import {useApiFetchQuery} from '../../data/apiQueries'
import type {ListedRegistrationType} from '../eventRecords'
import {MINUTE, WEEK} from '../../data/durations'

export const EventRegistrationTypesQueryKey = (eventId: string) =>
  ['eventRegistrationTypes', eventId] as const

/** The answers that the person can choose from. */
export const useEventRegistrationTypesQuery = (eventId: string) =>
  useApiFetchQuery<{registrationTypes?: ListedRegistrationType[]}>(
    {eventId, type: 'eventRegistrationTypes'},
    {
      enabled: eventId !== '',
      gcTime: WEEK,
      queryKey: EventRegistrationTypesQueryKey(eventId),
      staleTime: 2 * MINUTE,
    },
  )
