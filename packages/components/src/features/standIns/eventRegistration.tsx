import {createContext, type ReactNode} from 'react'
import type {LoggingService} from '../analytics/LoggingService'

/** Waits for the events area: no group has events yet, so there is none to register for. */
export type EventRecord = {eventId: string; timestamp?: number}
export type EventAttendanceRecord = {hosting?: boolean}

const noEvents: {
  data: {pages: {events: EventRecord[]}[]}
  isFetched: boolean
  isLoading: boolean
} = {data: {pages: []}, isFetched: true, isLoading: false}
export const useCommunityEventsQuery = (_query: {communityId: string; enabled?: boolean}) =>
  noEvents

type EventScreenState = {showRegistrationFlow: boolean}
/** The event that a part of the screen is about, and how to change what is open for it. */
export const ActiveEventContext = createContext<
  readonly [EventScreenState, (change: Partial<EventScreenState>) => void]
>([{showRegistrationFlow: false}, () => undefined])
export const ActiveEventContextProvider = (props: {children: ReactNode; eventId: string}) =>
  props.children

const nobody: Record<string, Record<string, EventAttendanceRecord>> = Object.freeze({})
/** By event id, then by user id. */
export const selectAllEventAttendance = (_state: unknown) => nobody

export const NewEventCard: (props: {
  eventId: string
  height?: number
  rightElement?: ReactNode
  testID?: string
}) => ReactNode = () => null
export const RegistrationFlow: (props: {
  eventId: string
  onDismiss: () => void
  visible: boolean
}) => ReactNode = () => null
export const FirebaseRemoveRsvp = async (
  _logger: LoggingService,
  _rsvp: {eventId: string; userId: string},
): Promise<void> => undefined
