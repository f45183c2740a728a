import type {Database} from '../../database/Database.ts'
import {DAY} from '../../durations.ts'
import {
  hasEnded,
  hostIds,
  readAnswer,
  readAttendance,
  readEvent,
} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {listTypes, listWaiting} from '../../events/places.ts'
import {findPrices, readEventPayment} from '../../events/prices.ts'
import type {EventPayment, Party} from '../../events/prices.ts'
import {findBillingTime, shortenCancellationPeriod} from '../billingDay.ts'
import {isOpen} from '../charges.ts'
import {readCustomer} from '../paymentRecords.ts'
import {findServiceFee} from '../platformFee.ts'
import {readIntent} from '../provider/provider.ts'
import type {Intent} from '../provider/provider.ts'
import {
  currencyOf,
  eventPurposeOf,
  findAgreedFee,
  isLatePlace,
  isTaken,
  noIntent,
} from './eventHolds.ts'
import type {EventPurpose, Hold} from './eventHolds.ts'
import type {PartyFacts} from './partyPhase.ts'

/** The price of a party, itemized. */
export function billParty(database: Database, party: Party) {
  const {event, type} = party
  const {ofGuests, own} = findPrices(database, party)
  const currency = currencyOf(event, type)
  const applicationFeeInCents =
    event.absorbFees === false
      ? findServiceFee(database, event.communityId ?? '', own + ofGuests, currency)
      : 0
  return {
    applicationFeeInCents,
    basePriceInCents: own,
    currency,
    guestsPriceInCents: ofGuests,
    priceInCents: own + ofGuests + applicationFeeInCents,
  }
}

/**
 * When a party is charged: on the day that the user was told, or later if the hosts moved the billing day. If
 * the event moves to before that day, the charge is earlier too, until the event moves back.
 */
function findBillingDay(
  database: Database,
  event: EventRecord,
  {hold, intent}: {hold: Hold; intent: Intent | null},
) {
  // Users who got a place after the start were told that they pay at check-in.
  if (isLatePlace(hold, event)) return {billedAt: 0, shortenedTo: undefined}
  const agreedDay = hold.billedFrom ?? eventPurposeOf(intent)?.billedAt ?? 0
  const isBeforeStart = agreedDay <= (event.timestamp ?? 0)
  const noticeDay = hold.billedAt ?? hold.billedFrom
  // If a notice has named a day within the next 24 hours, that day stays, even if the event moves again. Users who
  // leave the waitlist, or no longer host the event, are notified of a new day.
  const isFinal = !hold.place && noticeDay !== undefined && noticeDay <= Date.now() + DAY
  const earlierDay = isFinal ? noticeDay : shortenCancellationPeriod(noticeDay ?? agreedDay, event)
  const chargedFrom = isBeforeStart ? agreedDay : earlierDay
  return {
    billedAt: Math.max(chargedFrom, findBillingTime(database, event)),
    shortenedTo: chargedFrom < agreedDay ? chargedFrom : undefined,
  }
}

function findPaymentState(
  {intentId}: Hold,
  intent: Intent | null,
  payment: EventPayment | null,
): PartyFacts['paymentState'] {
  if (payment?.status === 'paid' || (intent && isTaken(intent))) return 'paid'
  if (payment?.status === 'error') return 'refused'
  if (!intent || intentId === noIntent) return 'none'
  if (intent.status === 'requires_capture') return 'held'
  return eventPurposeOf(intent)?.isCharge && isOpen(intent) ? 'pending' : 'cardSaved'
}

/** Reads a party with everything that determines what happens with its payment. */
export function readParty(database: Database, eventId: string, userId: string, hold: Hold) {
  const event = readEvent(database, eventId)
  const intent = readIntent(database, hold.intentId)
  const answer = readAnswer(database, eventId, userId)
  const payment = hold.payment ?? (event && readEventPayment(database, event, userId))
  const type = event && listTypes(event).find(({id}) => id === payment?.registrationTypeId)
  const isRegistered =
    !event?.canceled && answer?.going === 'yes' && answer.registrationTypeId === type?.id
  const now = Date.now()
  const party = {answer, event, eventId, hold, intent, payment, userId}
  const facts: PartyFacts = {
    billedAt: 0,
    hasAccount: readCustomer(database, userId).customerId !== undefined,
    hasPlace: false,
    // Users who hosted the event at its start were never told that check-in costs something.
    isCheckedIn: answer?.checkedIn === true && hold.place !== 'hosting',
    isClosed: hold.isOver === true,
    isHost: false,
    isLate: false,
    isOver: event ? hasEnded(event, now) : hold.isOver === true,
    isRegistered: false,
    now,
    paymentState: findPaymentState(hold, intent, payment),
    priceInCents: 0,
  }
  const isSettled = facts.paymentState === 'none' || (facts.isClosed && facts.isOver)
  // The rest reads the whole guest list, so it runs only if needed.
  if (!event || !type || !isRegistered || isSettled) {
    const partialFacts = {...facts, hasPlace: true, isRegistered}
    return {...party, facts: partialFacts, partyDetails: null, shortenedTo: undefined}
  }

  // The group may have changed its currency since the user agreed.
  const agreed = {...type, currency: payment?.currency ?? type.currency}
  const partyDetails = {answer, event, type: agreed, userId}
  const bill = billParty(database, partyDetails)
  const purpose: Partial<EventPurpose> = eventPurposeOf(intent) ?? {}
  const newFee = Math.max(0, bill.applicationFeeInCents - findAgreedFee(purpose))
  const priceInCents = Math.min(bill.priceInCents - newFee, purpose.totalInCents ?? Infinity)
  const {billedAt, shortenedTo} = findBillingDay(database, event, {hold, intent})
  return {
    ...party,
    facts: {
      ...facts,
      // A place that costs nothing at the start stays free.
      billedAt: priceInCents === 0 ? Math.min(billedAt, event.timestamp ?? 0) : billedAt,
      hasPlace: !listWaiting(event, readAttendance(database, eventId)).includes(userId),
      isHost: hostIds(event).includes(userId),
      isLate: isLatePlace(hold, event),
      isRegistered,
      priceInCents,
    },
    partyDetails,
    shortenedTo,
  }
}

export type ReadParty = ReturnType<typeof readParty>
