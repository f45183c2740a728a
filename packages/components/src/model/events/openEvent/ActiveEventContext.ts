import {createContext} from 'react'
import type {
  EventAttendance,
  EventGuest,
  EventRecord,
  ListedRegistrationType,
  RsvpSectionDescriptor,
  RsvpStatus,
} from '../eventRecords'

/** What is open, or being chosen, on the screens of one event. */
type EventScreenState = {
  attendanceModalVisible: boolean
  paymentMenuVisible: boolean
  pendingGuests?: Record<string, EventGuest | null>
  pendingNewRegistrationTypeId: string
  pendingNewRsvpState: RsvpStatus
  showRegistrationFlow: boolean
}

export type ActiveEventState = EventScreenState & {
  /** null until loaded */
  event: EventRecord | null
  /** everybody's answers by user id; null until loaded */
  eventAttendance: EventAttendance | null
  /** the sections of the answers */
  eventAttendanceMetadata: RsvpSectionDescriptor[] | null
  /** of the person's role, from 0 to 1 */
  eventDiscountPercent: number
  eventId: string
  fullPriceString: string
  hasAlreadyPaid: boolean
  /** What they have agreed to pay is still to be charged: until then they may cancel. */
  isBilledLater: boolean
  isDraft: boolean
  /** shown as to somebody from outside, whoever looks */
  isForOutsiders: boolean
  /** belongs to no group */
  isStandalone: boolean
  /** empty while they load */
  registrationTypes: ListedRegistrationType[]
  userSpecificEventPriceString: string
  userSpecificGuestsPriceInCents: number
  userSpecificPriceInCents: number
  /** the ways to come, each at this person's price */
  userSpecificPriceInCentsByRegistrationType: ListedRegistrationType[]
}

export const closedScreenState: EventScreenState = {
  attendanceModalVisible: false,
  paymentMenuVisible: false,
  pendingNewRegistrationTypeId: '',
  pendingNewRsvpState: '',
  showRegistrationFlow: false,
}

export const noActiveEvent: ActiveEventState = {
  ...closedScreenState,
  event: null,
  eventAttendance: null,
  eventAttendanceMetadata: null,
  eventDiscountPercent: 0,
  eventId: '',
  fullPriceString: '',
  hasAlreadyPaid: false,
  isBilledLater: false,
  isDraft: false,
  isForOutsiders: false,
  isStandalone: false,
  registrationTypes: [],
  userSpecificEventPriceString: '',
  userSpecificGuestsPriceInCents: 0,
  userSpecificPriceInCents: 0,
  userSpecificPriceInCentsByRegistrationType: [],
}

/** The event that a part of the screen is about, and how to change what is open for it. */
export const ActiveEventContext = createContext<
  readonly [state: ActiveEventState, change: (change: Partial<EventScreenState>) => void]
>([noActiveEvent, () => undefined])
