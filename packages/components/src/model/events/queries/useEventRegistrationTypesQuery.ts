import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, SECOND, WEEK} from '@/model/time/durations'
import {type ListedRegistrationType, RsvpStatus} from '../eventRecords'
import {registrationTypeName} from '../rules/registrationTypeName'

export const EventRegistrationTypesQueryKey = (eventId: string) =>
  ['eventRegistrationTypes', eventId] as const

/** What whoever comes now would find: for those who may not see who else comes. */
export type EventQueue = {placesLeft: number; waiting: number}

type Types = {
  /** The person was banned: whatever they choose is refused. */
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

/** Nobody tells those outside of the group that a place was freed. */
const isFull = ({queue, registrationTypes = []}: Types) =>
  queue?.placesLeft === 0 ||
  !registrationTypes.some(({goingStatus = RsvpStatus.GOING}) => goingStatus === RsvpStatus.GOING)

/** The answers that the person can choose from. */
export const useEventRegistrationTypesQuery = (eventId: string) =>
  useApiFetchQuery<Types, Types | null>(
    {eventId, type: 'eventRegistrationTypes'},
    {
      enabled: eventId !== '',
      gcTime: WEEK,
      refetchInterval: ({state}) => (state.data && isFull(state.data) ? 15 * SECOND : false),
      queryKey: EventRegistrationTypesQueryKey(eventId),
      select: nameTypes,
      staleTime: 2 * MINUTE,
    },
  )
