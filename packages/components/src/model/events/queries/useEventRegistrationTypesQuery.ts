import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, SECOND, WEEK} from '@/model/time/durations'
import {type ListedRegistrationType, RsvpStatus} from '../eventRecords'
import {registrationTypeName} from '../rules/registrationTypeName'

export const EventRegistrationTypesQueryKey = (eventId: string) =>
  ['eventRegistrationTypes', eventId] as const

/** Free places and the length of the waitlist, for users who may not see the attendees. */
export type EventQueue = {placesLeft: number; waiting: number}

type Types = {
  /** The user is banned and can't register. */
  isShutOut?: boolean
  queue?: EventQueue
  registrationTypes?: ListedRegistrationType[]
}

const nameTypes = (types: Types | null) =>
  types && {
    ...types,
    registrationTypes: types.registrationTypes?.map(type => ({
      ...type,
      name: registrationTypeName(type.name),
    })),
  }

const isFull = ({queue, registrationTypes = []}: Types) =>
  queue?.placesLeft === 0 ||
  !registrationTypes.some(({goingStatus = RsvpStatus.GOING}) => goingStatus === RsvpStatus.GOING)

/**
 * The registration types that the user can choose from. Non-members aren't notified when a place becomes free, so
 * with `isWatching` the query polls while the event is full.
 */
export const useEventRegistrationTypesQuery = (eventId: string, {isWatching = false} = {}) =>
  useApiFetchQuery<Types, Types | null>(
    {eventId, type: 'eventRegistrationTypes'},
    {
      enabled: eventId !== '',
      gcTime: WEEK,
      refetchInterval: ({state}) =>
        isWatching && state.data && isFull(state.data) ? 15 * SECOND : false,
      queryKey: EventRegistrationTypesQueryKey(eventId),
      select: nameTypes,
      staleTime: 2 * MINUTE,
    },
  )
