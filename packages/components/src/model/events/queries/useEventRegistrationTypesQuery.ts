import {useApiFetchQuery} from '../../data/calls/apiQueries'
import {MINUTE, WEEK} from '../../time/durations'
import type {ListedRegistrationType} from '../eventRecords'

export const EventRegistrationTypesQueryKey = (eventId: string) =>
  ['eventRegistrationTypes', eventId] as const

/** What whoever comes now would find: for those who may not see who else comes. */
export type EventQueue = {placesLeft: number; waiting: number}

/** The answers that the person can choose from. */
export const useEventRegistrationTypesQuery = (eventId: string) =>
  useApiFetchQuery<{queue?: EventQueue; registrationTypes?: ListedRegistrationType[]}>(
    {eventId, type: 'eventRegistrationTypes'},
    {
      enabled: eventId !== '',
      gcTime: WEEK,
      queryKey: EventRegistrationTypesQueryKey(eventId),
      staleTime: 2 * MINUTE,
    },
  )
