import {useApiFetchQuery} from '../../data/apiQueries'
import type {ListedRegistrationType} from '../eventRecords'

const MINUTE = 60_000

export const EventRegistrationTypesQueryKey = (eventId: string) =>
  ['eventRegistrationTypes', eventId] as const

/** The answers that the person can choose from. */
export const useEventRegistrationTypesQuery = (eventId: string) =>
  useApiFetchQuery<{registrationTypes?: ListedRegistrationType[]}>(
    {eventId, type: 'eventRegistrationTypes'},
    {
      enabled: eventId !== '',
      gcTime: 7 * 24 * 60 * MINUTE,
      queryKey: EventRegistrationTypesQueryKey(eventId),
      staleTime: 2 * MINUTE,
    },
  )
