import {refusalKey} from '@/model/data/calls/refusals'
import {isEqual} from 'es-toolkit/predicate/isEqual'
import {
  type EventAttendance,
  type EventAttendanceRecord,
  type EventGuest,
  EventPaymentStatus,
  type EventPaymentRecord,
  type EventRecord,
  type ListedRegistrationType,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {GetEventWaitlist} from '@/model/events/eventWaitlist'
import type {EventQueue} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {PriceForUser, PriceOfGuestsForUser, hasNonZeroPrice} from '@/model/events/rules/eventPrices'
import type {TextKey} from '@/translations/textKeys'

/** Steps in the order of the flow. The values are the names of their screens. */
export const RegistrationFlowSteps = {
  REGISTRATION: 'registration',
  PRIVATE_INFO: 'privateInfo',
  WAIVER: 'waiver',
  GUESTS: 'guests',
  PAYMENT: 'payment',
  QUESTION: 'question',
  PROFILE: 'profile',
  DOWNLOAD_APP: 'downloadApp',
  ADD_TO_CALENDAR: 'addToCalendar',
} as const
export type RegistrationFlowSteps =
  (typeof RegistrationFlowSteps)[keyof typeof RegistrationFlowSteps]

/** By guest id; null for guests who were removed in this flow. */
export type PendingGuests = Record<string, EventGuest | null>

/** Joins the lines of an answer with spaces. */
export const joinLines = (text: string) => text.trim().replace(/\s*\n\s*/g, ' ')

/** The user's choices in the flow. */
export type RegistrationChoice = {
  pendingGuests: PendingGuests
  pendingMessage: string
  pendingNewRegistrationTypeId: string
  pendingNewRsvpState: RsvpStatus
}

/** The choice when the flow was closed, and the reply to the hosts that it had loaded or sent. */
export type LastChoice = RegistrationChoice & {storedReply: string}

/** The event and the user's current registration. */
export type RegistrationFacts = {
  /** Null if the user can't see the attendees. */
  attendance: EventAttendance | null
  event: EventRecord
  /** From the user's roles, from 0 to 1. */
  eventDiscountPercent: number
  eventPayment: EventPaymentRecord | undefined
  /** Types without places left, which the user can't choose. */
  fullTypes?: readonly ListedRegistrationType[]
  /** Counts from the back end, used if `attendance` is null. */
  queue?: EventQueue
  registrationTypes: readonly ListedRegistrationType[]
  userId: string
}

type Party = RegistrationChoice & RegistrationFacts

const nothingChosen: RegistrationChoice = {
  pendingGuests: {},
  pendingMessage: '',
  pendingNewRegistrationTypeId: '',
  pendingNewRsvpState: RsvpStatus.NONE,
}

/**
 * The initial choice: the stored answer, the user's last choice if it is still offered, or the only
 * registration type.
 */
export const getInitialChoice = (
  facts: RegistrationFacts,
  lastChoice: LastChoice | null,
): RegistrationChoice => {
  const {attendance, fullTypes = [], registrationTypes, userId} = facts
  const stored = attendance?.[userId]
  const {going = RsvpStatus.NONE, guests, message = ''} = stored ?? {}
  // What the user typed stays, unless the stored reply has changed since, or was deleted with the registration.
  const pendingMessage = lastChoice?.storedReply === message ? lastChoice.pendingMessage : message
  const answers = registrationTypes.filter(type => type.goingStatus === going)
  const storedType = answers.find(({id}) => id === stored?.registrationTypeId) ?? answers[0]
  if (going && storedType) {
    return {
      pendingGuests: guests ?? {},
      pendingMessage,
      pendingNewRegistrationTypeId: storedType.id,
      pendingNewRsvpState: going,
    }
  }
  const isOffered = registrationTypes.some(
    ({id}) => id === lastChoice?.pendingNewRegistrationTypeId,
  )
  if (lastChoice && isOffered) {
    // The hosts may have stopped allowing guests.
    const pendingGuests = hasGuestList({...facts, ...lastChoice}) ? lastChoice.pendingGuests : {}
    return {...lastChoice, pendingGuests, pendingMessage}
  }
  const [only, ...others] = registrationTypes.filter(
    ({goingStatus}) => goingStatus === RsvpStatus.GOING,
  )
  if (!only || others.length > 0 || fullTypes.length > 0) return nothingChosen
  return {
    ...nothingChosen,
    pendingNewRegistrationTypeId: only.id,
    pendingNewRsvpState: RsvpStatus.GOING,
  }
}

export const getPendingType = ({
  pendingNewRegistrationTypeId,
  registrationTypes,
}: Pick<Party, 'pendingNewRegistrationTypeId' | 'registrationTypes'>) =>
  registrationTypes.find(({id}) => id === pendingNewRegistrationTypeId)

/** Guests in the order in which they were added. */
export const listGuests = (guests: PendingGuests | undefined) =>
  Object.entries(guests ?? {})
    .flatMap(([id, guest]) => (guest ? [{...guest, id}] : []))
    .sort((one, other) => (one.order ?? 0) - (other.order ?? 0))

/** Whether the choice equals the stored registration. */
export const isStored = (
  choice: RegistrationChoice,
  stored: EventAttendanceRecord | null,
  message?: string,
) => {
  const nameGuests = (guests: PendingGuests | undefined) =>
    listGuests(guests).map(({fullName, id}) => [id, fullName])
  return (
    stored?.going === choice.pendingNewRsvpState &&
    stored.registrationTypeId === choice.pendingNewRegistrationTypeId &&
    (message === undefined || (stored.message ?? '') === message) &&
    isEqual(nameGuests(stored.guests), nameGuests(choice.pendingGuests))
  )
}

/**
 * Whether payment locks the registration: it was paid, or the payment failed and the event has
 * started.
 */
export const isLockedByPayment = ({
  event: {timestamp = 0},
  eventPayment = {},
}: Pick<RegistrationFacts, 'event' | 'eventPayment'>) =>
  hasNonZeroPrice(eventPayment) &&
  (eventPayment.status === EventPaymentStatus.PAID ||
    (eventPayment.status === EventPaymentStatus.ERROR && timestamp <= Date.now()))

/**
 * The price for the user and their guests, before fees. Agreed prices apply only to the
 * registration type that they were agreed for.
 */
export const getPartyPrice = (party: Party) => {
  const {event, eventDiscountPercent, pendingGuests, pendingNewRegistrationTypeId} = party
  const agreedFor = party.eventPayment?.registrationTypeId
  const isForType = !agreedFor || agreedFor === pendingNewRegistrationTypeId
  const priced = {
    event,
    eventPayment: isForType ? party.eventPayment : undefined,
    registrationTypeId: pendingNewRegistrationTypeId,
  }
  return {
    ofGuests: PriceOfGuestsForUser({...priced, guests: pendingGuests}),
    own: PriceForUser({...priced, eventDiscountPercent}),
  }
}

/** Whether the error means that the event accepts no more registrations from anyone. */
const isRegistrationClosedError = (error: unknown) =>
  error instanceof Error && ['event-canceled', 'registration-closed'].includes(error.message)

/** Whether the event was canceled, or the chosen registration type was removed. */
export const isChoiceUnavailable = ({event, pendingNewRegistrationTypeId}: Party) => {
  const types = event.registrationTypes ?? {}
  const isOffered = Object.keys(types).length === 0 || pendingNewRegistrationTypeId in types
  return event.canceled === true || !isOffered
}

const refusalTexts: Readonly<Record<string, TextKey>> = {
  'already-paid': 'events:cannotChangeRegistration',
  'approval-required': 'groupDiscovery:adminApproval',
  'group-full': 'groupDiscovery:groupIsFull',
  'membership-required': 'groupDiscovery:membershipRequired',
  'no-access': 'events:registrationNotForYou',
  'priority-access-required': 'events:priorityAccessRequired',
  'too-many-guests': 'events:registrationPartyTooLarge',
  'waiver-required': 'waiverCollections:signFirst',
}

/** The text for a refused registration; undefined if there is no specific one. */
export const getRefusalTextKey = (error: unknown) => {
  if (isRegistrationClosedError(error)) return 'events:registrationIsTaken'
  return (error instanceof Error && refusalTexts[error.message]) || refusalKey(error)
}

/**
 * The text for a refused cancellation. After the event has started, a failed payment is still owed.
 */
export const getCancellationRefusalTextKey = (error: unknown, hasAlreadyPaid: boolean) => {
  const isLocked = error instanceof Error && error.message === 'already-paid'
  if (!isLocked) return 'shared:genericError'
  return hasAlreadyPaid ? 'events:cannotCancelRegistration' : 'events:cannotCancelUnpaid'
}

/**
 * Whether the user and all chosen guests are already registered with this type. They need no new
 * payment, even if a host registered them or changed the price.
 */
const isAlreadyRegistered = ({
  attendance,
  pendingGuests,
  pendingNewRegistrationTypeId,
  userId,
}: Party) => {
  const stored = attendance?.[userId]
  return (
    stored?.going === RsvpStatus.GOING &&
    stored.registrationTypeId === pendingNewRegistrationTypeId &&
    listGuests(pendingGuests).every(({id}) => stored.guests?.[id])
  )
}

/** Whether the user must pay before the party is registered. */
export const isPaymentDue = (party: Party) => {
  const {event, eventPayment, pendingGuests, pendingNewRegistrationTypeId, userId} = party
  if (party.pendingNewRsvpState !== RsvpStatus.GOING || event.hostUserIds?.[userId]) return false
  if (isAlreadyRegistered(party)) return false
  const {ofGuests, own} = getPartyPrice(party)
  if (own + ofGuests === 0) return false
  const {guestPrices = {}, registrationTypeId, status = ''} = eventPayment ?? {}
  const isSettled =
    ['error', 'paid', 'scheduled'].includes(status) &&
    registrationTypeId === pendingNewRegistrationTypeId &&
    listGuests(pendingGuests).every(({id}) => guestPrices[id])
  return !isSettled
}

/**
 * Whether the party may have guests: the registration type allows them, or did when the user registered
 * some, who can still be removed.
 */
export const hasGuestList = (
  party: Pick<
    Party,
    'attendance' | 'pendingNewRegistrationTypeId' | 'registrationTypes' | 'userId'
  >,
) => {
  const own = party.attendance?.[party.userId]
  const isRegistered = own?.registrationTypeId === party.pendingNewRegistrationTypeId
  return (
    !!getPendingType(party)?.guestSettings || (isRegistered && listGuests(own?.guests).length > 0)
  )
}

/**
 * Whether the registration type is closed, also for additional guests of registered users. Doesn't
 * apply to hosts.
 */
export const isPartyClosed = (party: Party) =>
  getPendingType(party)?.closed === true && !party.event.hostUserIds?.[party.userId]

/** The maximum number of guests, considering the type's limit and the remaining places. */
export const getGuestLimit = (party: Party) => {
  const {cap, guestSettings, id, placesLeft = Infinity} = getPendingType(party) ?? {}
  if (!guestSettings) return 0
  const {[party.userId]: own} = party.attendance ?? {}
  if (isPartyClosed(party))
    return own?.registrationTypeId === id ? listGuests(own?.guests).length : 0
  // A party larger than the event's capacity would block the waitlist.
  const limit = Math.min(
    guestSettings.max || Infinity,
    (party.event.attendanceCapacity || Infinity) - 1,
  )
  if (!cap) return limit
  if (!party.attendance) return Math.max(0, Math.min(limit, placesLeft - 1))
  let taken = 0
  for (const [userId, {going, guests, registrationTypeId}] of Object.entries(
    party.attendance ?? {},
  )) {
    const isOther = userId !== party.userId && registrationTypeId === id
    if (isOther && going === RsvpStatus.GOING) taken += 1 + listGuests(guests).length
  }
  return Math.max(0, Math.min(limit, cap - taken - 1))
}

/**
 * Removes the guests above the registration type's limit, last added first. Guests who are already
 * registered with the type stay, even if the hosts have lowered the limit.
 */
export const limitGuests = (party: Party, guests: PendingGuests): PendingGuests => {
  const {guestSettings, id} = getPendingType(party) ?? {}
  const limit = guestSettings ? guestSettings.max || Infinity : 0
  const own = party.attendance?.[party.userId]
  const registered = own?.registrationTypeId === id ? listGuests(own?.guests).length : 0
  const dropped = listGuests(guests).slice(Math.max(limit, registered))
  return {...guests, ...Object.fromEntries(dropped.map(guest => [guest.id, null]))}
}

/**
 * The event's waitlist from the party's point of view, with the party's current places counted as
 * free. Null if unlimited or unknown.
 */
export const getWaitlistInfo = ({
  attendance,
  event,
  pendingGuests,
  pendingNewRegistrationTypeId,
  pendingNewRsvpState,
  queue: backEndCounts,
  userId,
}: Party) => {
  if (typeof event.attendanceCapacity !== 'number' || !(attendance ?? backEndCounts)) return null
  const {[userId]: own, ...others} = attendance ?? {}
  const size = 1 + listGuests(pendingGuests).length
  const queue = attendance && GetEventWaitlist(event, others)
  const remaining = queue?.remainingCapacity ?? backEndCounts?.placesLeft ?? 0
  const waiting = queue?.waitlistUserIds.length ?? backEndCounts?.waiting ?? 0
  // Ignores the user's check-in, because it doesn't give them a place.
  const findWaitlist = (guests?: Record<string, EventGuest>) =>
    GetEventWaitlist(event, {...others, [userId]: {...own, checkedIn: false, guests}})
  const hadPlace = findWaitlist(own?.guests)?.confirmedUserIds.includes(userId)
  // Parties that grow or change their ticket are registered anew. Others keep their position.
  const keepsPosition =
    own?.registrationTypeId === pendingNewRegistrationTypeId &&
    size <= 1 + listGuests(own.guests).length
  const chosenGuests = Object.fromEntries(listGuests(pendingGuests).map(guest => [guest.id, guest]))
  const position = keepsPosition
    ? (findWaitlist(chosenGuests)?.waitlistUserIds.indexOf(userId) ?? -1) + 1
    : waiting + 1
  const waits = keepsPosition
    ? position > 0
    : !event.hostUserIds?.[userId] && (waiting > 0 || remaining < size)
  return {
    hasWaitlist: waiting > 0 || remaining === 0,
    left: Math.max(0, remaining - size),
    /** The user is confirmed, and would be put on the waitlist. */
    losesPlace: hadPlace === true && waits && pendingNewRsvpState === RsvpStatus.GOING,
    position,
    total: event.attendanceCapacity,
    waits,
  }
}
