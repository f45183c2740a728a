import type {Database} from '../../database/Database.ts'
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

/** What a party pays, line by line. */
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
 * The day on which a party is charged: the one that the payer was told, or a later one that hosts set.
 * An event that comes earlier than that shortens it, for as long as it does.
 */
function findBillingDay(
  database: Database,
  event: EventRecord,
  {hold, intent}: {hold: Hold; intent: Intent | null},
) {
  // Who came late has read that being there is what they pay for, and of no day.
  if (isLatePlace(hold, event)) return {billedAt: 0, shortenedTo: undefined}
  const told = hold.billedFrom ?? eventPurposeOf(intent)?.billedAt ?? 0
  const isKept = told <= (event.timestamp ?? 0)
  const promised = isKept ? told : shortenCancellationPeriod(hold.billedAt ?? told, event)
  return {
    billedAt: Math.max(promised, findBillingTime(database, event)),
    shortenedTo: promised < told ? promised : undefined,
  }
}

function findPaymentState(
  {intentId}: Hold,
  intent: Intent | null,
  payment: EventPayment | null,
): PartyFacts['money'] {
  if (payment?.status === 'paid' || (intent && isTaken(intent))) return 'taken'
  if (payment?.status === 'error') return 'refused'
  if (!intent || intentId === noIntent) return 'none'
  if (intent.status === 'requires_capture') return 'held'
  return eventPurposeOf(intent)?.isCharge && isOpen(intent) ? 'asked' : 'promised'
}

/** Somebody's party at an event, with all that decides on its money. */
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
    // Whoever hosted an event when it began has read of no charge for being there.
    isCheckedIn: answer?.checkedIn === true && hold.place !== 'hosting',
    isClosed: hold.isOver === true,
    isHost: false,
    isLate: false,
    isOver: event ? hasEnded(event, now) : hold.isOver === true,
    isRegistered: false,
    money: findPaymentState(hold, intent, payment),
    now,
    priceInCents: 0,
  }
  const isSettled = facts.money === 'none' || (facts.isClosed && facts.isOver)
  // The rest costs a look at all other guests.
  if (!event || !type || !isRegistered || isSettled) {
    const known = {...facts, hasPlace: true, isRegistered}
    return {...party, facts: known, shortenedTo: undefined, sold: null}
  }

  // The group may sell in other money by now.
  const agreed = {...type, currency: payment?.currency ?? type.currency}
  const sold = {answer, event, type: agreed, userId}
  const bill = billParty(database, sold)
  const told: Partial<EventPurpose> = eventPurposeOf(intent) ?? {}
  const newFee = Math.max(0, bill.applicationFeeInCents - findAgreedFee(told))
  const {billedAt, shortenedTo} = findBillingDay(database, event, {hold, intent})
  return {
    ...party,
    facts: {
      ...facts,
      billedAt,
      hasPlace: !listWaiting(event, readAttendance(database, eventId)).includes(userId),
      isHost: hostIds(event).includes(userId),
      isLate: isLatePlace(hold, event),
      isRegistered,
      priceInCents: Math.min(bill.priceInCents - newFee, told.totalInCents ?? Infinity),
    },
    shortenedTo,
    sold,
  }
}

export type ReadParty = ReturnType<typeof readParty>
