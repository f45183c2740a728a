import {createContext} from 'react'
import type {
  EventAttendance,
  EventGuest,
  EventRecord,
  ListedRegistrationType,
  RsvpSectionDescriptor,
  RsvpStatus,
} from '../eventRecords'

/** Open modals and unsaved selections on the screens of one event. */
type EventScreenState = {
  attendanceModalVisible: boolean
  noteDialogVisible: boolean
  pastEventWarningVisible: boolean
  paymentMenuVisible: boolean
  pendingGuests?: Record<string, EventGuest | null>
  pendingNewRegistrationTypeId: string
  pendingNewRsvpState: RsvpStatus
  showRegistrationFlow: boolean
}

export type ActiveEventState = EventScreenState & {
  /** null until loaded */
  event: EventRecord | null
  /** all RSVPs by user id; null until loaded */
  eventAttendance: EventAttendance | null
  /** the sections of the attendees */
  eventAttendanceMetadata: RsvpSectionDescriptor[] | null
  /** from the user's roles, from 0 to 1 */
  eventDiscountPercent: number
  eventId: string
  fullPriceString: string
  /** registration types without places left, which the user can't choose */
  fullTypes: ListedRegistrationType[]
  hasAlreadyPaid: boolean
  /** The user's payment is scheduled. They may cancel until it is charged. */
  isBilledLater: boolean
  isDraft: boolean
  /** the page is shown as non-members see it, even to members */
  isForOutsiders: boolean
  /** belongs to no group */
  isStandalone: boolean
  /** empty while they load */
  registrationTypes: ListedRegistrationType[]
  userSpecificEventPriceString: string
  userSpecificGuestsPriceInCents: number
  userSpecificPriceInCents: number
  /** the registration types for attending, at this user's prices */
  userSpecificPriceInCentsByRegistrationType: ListedRegistrationType[]
}

export const closedScreenState: EventScreenState = {
  attendanceModalVisible: false,
  noteDialogVisible: false,
  pastEventWarningVisible: false,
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
  fullTypes: [],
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

/** The event of the surrounding screen, and a function that changes the screen's state. */
export const ActiveEventContext = createContext<
  readonly [state: ActiveEventState, change: (change: Partial<EventScreenState>) => void]
>([noActiveEvent, () => undefined])
