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

/** The steps by the names of their screens, in the order of the flow. */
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

/** By guest id; null for a guest who was taken off in this flow. */
export type PendingGuests = Record<string, EventGuest | null>

/** An answer is one line, whose words stay apart. */
export const cleanAnswer = (text: string) => text.trim().replace(/\s*\n\s*/g, ' ')

/** What the person chooses on the way. */
export type RegistrationChoice = {
  pendingGuests: PendingGuests
  pendingMessage: string
  pendingNewRegistrationTypeId: string
  pendingNewRsvpState: RsvpStatus
}

/** What is known of the event and of the person's part in it. */
export type RegistrationFacts = {
  /** null for those who may not see who comes */
  attendance: EventAttendance | null
  event: EventRecord
  /** of the person's role, from 0 to 1 */
  eventDiscountPercent: number
  eventPayment: EventPaymentRecord | undefined
  /** as the back end counts it, in place of the attendance */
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

/** Where the flow begins: with the stored answer, what was chosen last time, or the only way to come. */
export const findFirstChoice = (
  {attendance, registrationTypes, userId}: RegistrationFacts,
  lastChoice: RegistrationChoice | null,
): RegistrationChoice => {
  const stored = attendance?.[userId]
  const {going = RsvpStatus.NONE, guests, message = ''} = stored ?? {}
  const answers = registrationTypes.filter(type => type.goingStatus === going)
  const held = answers.find(({id}) => id === stored?.registrationTypeId) ?? answers[0]
  if (going && held) {
    return {
      pendingGuests: guests ?? {},
      pendingMessage: message,
      pendingNewRegistrationTypeId: held.id,
      pendingNewRsvpState: going,
    }
  }
  const isOffered = registrationTypes.some(
    ({id}) => id === lastChoice?.pendingNewRegistrationTypeId,
  )
  if (lastChoice && isOffered) return lastChoice
  const [only, ...others] = registrationTypes.filter(
    ({goingStatus}) => goingStatus === RsvpStatus.GOING,
  )
  if (!only || others.length > 0) return nothingChosen
  return {
    ...nothingChosen,
    pendingNewRegistrationTypeId: only.id,
    pendingNewRsvpState: RsvpStatus.GOING,
  }
}

export const findPendingType = ({
  pendingNewRegistrationTypeId,
  registrationTypes,
}: Pick<Party, 'pendingNewRegistrationTypeId' | 'registrationTypes'>) =>
  registrationTypes.find(({id}) => id === pendingNewRegistrationTypeId)

/** Those who come along, in the order in which they were added. */
export const listGuests = (guests: PendingGuests | undefined) =>
  Object.entries(guests ?? {})
    .flatMap(([id, guest]) => (guest ? [{...guest, id}] : []))
    .sort((one, other) => (one.order ?? 0) - (other.order ?? 0))

/** Whether the stored answer is the one that was chosen. */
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

/** Whether the answer stands: what was paid, and what is owed once the event has begun. */
export const isBilled = ({
  event: {timestamp = 0},
  eventPayment = {},
}: Pick<RegistrationFacts, 'event' | 'eventPayment'>) =>
  hasNonZeroPrice(eventPayment) &&
  (eventPayment.status === EventPaymentStatus.PAID ||
    (eventPayment.status === EventPaymentStatus.ERROR && timestamp <= Date.now()))

/** What the party costs, before fees. What was agreed holds for the type that it was agreed for. */
export const findPartyPrice = (party: Party) => {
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

/** Whether the back end takes no more answers for the event, whoever gives them. */
export const isClosedToAll = (error: unknown) =>
  error instanceof Error && ['event-canceled', 'registration-closed'].includes(error.message)

/** Whether a host has canceled the event since, or taken back the way to come. */
export const isChoiceGone = ({event, pendingNewRegistrationTypeId}: Party) => {
  const types = event.registrationTypes ?? {}
  const isOffered = Object.keys(types).length === 0 || pendingNewRegistrationTypeId in types
  return event.canceled === true || !isOffered
}

const refusalTexts: Readonly<Record<string, TextKey>> = {
  'already-paid': 'events:cannotChangeRegistration',
  'no-access': 'events:registrationNotForYou',
  'priority-access-required': 'events:priorityAccessRequired',
  'too-many-guests': 'events:registrationPartyTooLarge',
}

/** Why a registration was refused, where the person can be told. */
export const explainRefusal = (error: unknown) => {
  if (isClosedToAll(error)) return 'events:registrationIsTaken'
  return (error instanceof Error && refusalTexts[error.message]) || refusalKey(error)
}

/** Why a registration could not be taken back: what a card refused is owed once the event has begun. */
export const explainStay = (error: unknown, hasAlreadyPaid: boolean) => {
  const isBound = error instanceof Error && error.message === 'already-paid'
  if (!isBound) return 'shared:genericError'
  return hasAlreadyPaid ? 'events:cannotCancelRegistration' : 'events:cannotCancelUnpaid'
}

/** Whoever is registered stays so, also where a host has put them in or set a price since; others are new. */
const isStanding = ({attendance, pendingGuests, pendingNewRegistrationTypeId, userId}: Party) => {
  const stored = attendance?.[userId]
  return (
    stored?.going === RsvpStatus.GOING &&
    stored.registrationTypeId === pendingNewRegistrationTypeId &&
    listGuests(pendingGuests).every(({id}) => stored.guests?.[id])
  )
}

/** Whether the party has to pay before it is registered. */
export const isPaymentDue = (party: Party) => {
  const {event, eventPayment, pendingGuests, pendingNewRegistrationTypeId, userId} = party
  if (party.pendingNewRsvpState !== RsvpStatus.GOING || event.hostUserIds?.[userId]) return false
  if (isStanding(party)) return false
  const {ofGuests, own} = findPartyPrice(party)
  if (own + ofGuests === 0) return false
  const {guestPrices = {}, registrationTypeId, status = ''} = eventPayment ?? {}
  const isSettled =
    ['error', 'paid', 'scheduled'].includes(status) &&
    registrationTypeId === pendingNewRegistrationTypeId &&
    listGuests(pendingGuests).every(({id}) => guestPrices[id])
  return !isSettled
}

/** Whether the ticket takes nobody new, not even with somebody who holds one. */
export const isPartyClosed = (party: Party) =>
  findPendingType(party)?.closed === true && !party.event.hostUserIds?.[party.userId]

/** How many guests the type takes, and how many still fit into it beside everybody else. */
export const findGuestLimit = (party: Party) => {
  const {cap, guestSettings, id, placesLeft = Infinity} = findPendingType(party) ?? {}
  if (!guestSettings) return 0
  const {[party.userId]: own} = party.attendance ?? {}
  if (isPartyClosed(party))
    return own?.registrationTypeId === id ? listGuests(own?.guests).length : 0
  // A party that never fits would keep everybody after it waiting.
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

/** Whether the party gets places at once; its own count as free. Nothing where that can't be known. */
export const findQueue = ({attendance, event, pendingGuests, queue: counted, userId}: Party) => {
  if (typeof event.attendanceCapacity !== 'number' || !(attendance ?? counted)) return null
  const {[userId]: own, ...others} = attendance ?? {}
  const size = 1 + listGuests(pendingGuests).length
  const queue = attendance && GetEventWaitlist(event, others)
  const remaining = queue?.remainingCapacity ?? counted?.placesLeft ?? 0
  const waiting = queue?.waitlistUserIds.length ?? counted?.waiting ?? 0
  // Being let in gives no place: what the party pays follows the queue.
  const unchecked = own ? {...others, [userId]: {...own, checkedIn: false}} : attendance
  const hadPlace = GetEventWaitlist(event, unchecked)?.confirmedUserIds.includes(userId)
  const keepsPlace = hadPlace && size <= 1 + listGuests(own?.guests).length
  return {
    hasWaitlist: waiting > 0 || remaining === 0,
    left: Math.max(0, remaining - size),
    position: waiting + 1,
    total: event.attendanceCapacity,
    waits: !keepsPlace && !event.hostUserIds?.[userId] && (waiting > 0 || remaining < size),
  }
}
