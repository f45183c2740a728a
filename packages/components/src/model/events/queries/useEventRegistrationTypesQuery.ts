import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, SECOND, WEEK} from '@/model/time/durations'
import {type ListedRegistrationType, RsvpStatus} from '../eventRecords'
import {registrationTypeName} from '../rules/registrationTypeName'

export const EventRegistrationTypesQueryKey = (eventId: string) =>
  ['eventRegistrationTypes', eventId] as const

/** Free places and the length of the waitlist, for users who may not see the attendees. */
export type EventQueue = {placesLeft: number; waiting: number}

type Types = {
  /** Types without places left, which the user can't choose. */
  fullTypes?: ListedRegistrationType[]
  /** The user is banned and can't register. */
  isShutOut?: boolean
  queue?: EventQueue
  registrationTypes?: ListedRegistrationType[]
}

const nameTypes = (types: ListedRegistrationType[] | undefined) =>
  types?.map(type => ({...type, name: registrationTypeName(type.name)}))

const nameAllTypes = (types: Types | null) =>
  types && {
    ...types,
    fullTypes: nameTypes(types.fullTypes),
    registrationTypes: nameTypes(types.registrationTypes),
  }

/** Shown by the button for registering. */
const isClosed = ({registrationTypes = []}: Types) =>
  !registrationTypes.some(({goingStatus = RsvpStatus.GOING}) => goingStatus === RsvpStatus.GOING)

type Watching = {
  /** Whether the user is choosing a type. */
  isRegistering?: boolean
  /** Whether the surrounding screen is visible. */
  isVisible?: boolean
}

/**
 * The registration types that the user can choose from. Non-members aren't notified when a place becomes free, so
 * the query polls while the user can see that there is none.
 */
export const useEventRegistrationTypesQuery = (
  eventId: string,
  {isRegistering = false, isVisible = false}: Watching = {},
) =>
  useApiFetchQuery<Types, Types | null>(
    {eventId, type: 'eventRegistrationTypes'},
    {
      enabled: eventId !== '',
      gcTime: WEEK,
      refetchInterval: ({state: {data}}) => {
        const isFull = isRegistering && data?.queue?.placesLeft === 0
        return isVisible && data && (isFull || isClosed(data)) ? 15 * SECOND : false
      },
      queryKey: EventRegistrationTypesQueryKey(eventId),
      select: nameAllTypes,
      staleTime: 2 * MINUTE,
    },
  )
