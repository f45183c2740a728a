import type {Database} from '../../database/Database.ts'
import {MINUTE} from '../../durations.ts'
import type {AnswerPlan} from '../../events/answerEvent.ts'
import {readAnswer, readAttendance} from '../../events/eventRecords.ts'
import type {Attendance, EventRecord} from '../../events/eventRecords.ts'
import {
  listKept,
  listWaiting,
  partySize,
  readReservations,
  reservationsPath,
} from '../../events/places.ts'
import {findPrices} from '../../events/prices.ts'
import {FunctionError, failedPrecondition} from '../../FunctionError.ts'
import {newKey} from '../../ids.ts'
import {findBillingTime} from '../billingDay.ts'
import {isOpen} from '../charges.ts'
import {
  cancelIntent,
  confirmIntent,
  createIntent,
  findIntents,
  readIntent,
} from '../provider/provider.ts'
import type {Intent} from '../provider/provider.ts'
import {describeRefusal} from '../provider/refusalTexts.ts'
import {eventPurposeOf, readHold} from './eventHolds.ts'
import type {EventPurpose} from './eventHolds.ts'
import {billParty, readParty} from './readParty.ts'

/** How long places are kept for whoever pays. */
const reservationDuration = 10 * MINUTE

export const reservationPath = (eventId: string, userId: string, intentId: string) =>
  `${reservationsPath(eventId)}/${userId}/${intentId}`

const guestIds = (guests: Attendance['guests']) =>
  Object.keys(guests ?? {})
    .toSorted()
    .join()

const isSameParty = (
  {answer, type}: AnswerPlan,
  {guests, registrationTypeId}: Pick<Attendance, 'guests' | 'registrationTypeId'>,
) => registrationTypeId === type.id && guestIds(guests) === guestIds(answer.guests)

/** The hold of a party that is registered as it is planned: maybe on another phone, for another total. */
function findRegisteredHold(database: Database, eventId: string, userId: string, plan: AnswerPlan) {
  const known = readAnswer(database, eventId, userId)
  const isRegistered = known?.going === 'yes' && isSameParty(plan, known)
  return isRegistered ? readHold(database, eventId, userId) : null
}

const findCheckouts = (database: Database, eventId: string, userId: string) =>
  findIntents(database, intent => {
    const purpose = eventPurposeOf(intent)
    const isOwn = purpose?.userId === userId && purpose.eventId === eventId
    return isOwn && !purpose.isCharge && isOpen(intent)
  })

/** What the party has paid, or is going to. */
function findRegisteredPrice(
  database: Database,
  eventId: string,
  userId: string,
  plan: AnswerPlan,
) {
  const hold = findRegisteredHold(database, eventId, userId, plan)
  const {facts, sold} = hold ? readParty(database, eventId, userId, hold) : {}
  if (!facts?.priceInCents || !sold || facts.isHost) return undefined
  const {priceInCents} = facts
  const bill = billParty(database, sold)
  const applicationFeeInCents = priceInCents - bill.basePriceInCents - bill.guestsPriceInCents
  return {...bill, applicationFeeInCents, priceInCents}
}

/**
 * Keeps the places of a party and answers what it has to pay and with which secret. Each total stands for one
 * purchase: who reads the same again gets the same answer, and another total ends the one before. Once the
 * card is good, there is nothing left to pay.
 */
export function reserveParty(
  database: Database,
  event: EventRecord,
  plan: AnswerPlan,
  {cardId, customerId, userId}: {cardId: string; customerId: string; userId: string},
) {
  const {communityId: groupId = '', eventId = ''} = event
  const {answer, type} = plan
  const eventPrice = billParty(database, {answer, event, type, userId})
  const nothingToPay = {
    eventPrice: {
      ...eventPrice,
      applicationFeeInCents: 0,
      basePriceInCents: 0,
      guestsPriceInCents: 0,
      priceInCents: 0,
    },
    registeredPrice: findRegisteredPrice(database, eventId, userId, plan),
  }
  const open = findCheckouts(database, eventId, userId)
  if (!plan.isUnpaid) {
    cancelCheckouts(database, eventId, open)
    return nothingToPay
  }

  const {discount, guestPrices, listPrice, priceWasAdjusted} = findPrices(database, {
    answer,
    event,
    type,
    userId,
  })
  const totalInCents = eventPrice.priceInCents
  const billingTime = findBillingTime(database, event)
  const billedAt = billingTime > Date.now() ? billingTime : undefined
  const waitsForPlace = listWaiting(event, {
    ...readAttendance(database, eventId),
    [userId]: answer,
  }).includes(userId)
  // Money can be held for days only: whoever pays later leaves a card.
  const isLater = waitsForPlace || billedAt !== undefined
  const amount = isLater ? undefined : totalInCents
  const known = open.find(({purpose, ...intent}) => {
    const {agreed, ...told} = purpose as EventPurpose
    return (
      intent.amount === amount &&
      intent.currency === eventPrice.currency &&
      told.totalInCents === totalInCents &&
      told.billedAt === billedAt &&
      // Other prices may add up to the same, and they owe what they have read of each.
      agreed?.priceInCents === listPrice &&
      agreed.discountPercent === discount &&
      isSameParty(plan, told) &&
      Object.entries(guestPrices).every(
        ([id, {priceInCents}]) => agreed.guestPrices?.[id]?.priceInCents === priceInCents,
      )
    )
  })
  const intent =
    known ??
    createIntent(database, {
      amount,
      capturesLater: !isLater,
      currency: eventPrice.currency,
      customerId,
      purpose: {
        agreed: {
          discountPercent: discount,
          guestPrices,
          priceInCents: listPrice,
          priceWasAdjusted,
        },
        billedAt,
        communityId: groupId,
        eventId,
        eventName: event.name,
        guests: answer.guests,
        paymentId: newKey(),
        registrationTypeId: type.id,
        totalInCents,
        type: 'eventPayment',
        userId,
      } satisfies EventPurpose,
    })
  const kept = listKept(database, eventId, userId)
  cancelCheckouts(
    database,
    eventId,
    open.filter(({id}) => id !== known?.id),
  )
  database.write({
    [reservationPath(eventId, userId, intent.id)]: {
      cardId,
      // Whoever asks again and again keeps the places no longer.
      expiresAt: Math.min(
        Date.now() + reservationDuration,
        ...kept.map(({expiresAt}) => expiresAt),
      ),
      registrationTypeId: type.id,
      size: partySize(answer),
    },
  })
  return {
    eventPrice,
    intentId: intent.id,
    [isLater ? 'setupIntentClientSecret' : 'paymentIntentClientSecret']: intent.secret,
  }
}

const totalOutdated = () => {
  const reason = {reason: 'total-outdated'}
  return new FunctionError('failed-precondition', 'Read the new total first', reason)
}

/** Whoever has registered on another phone, for another total, reads that before they are thanked. */
export function requireSameTotal(
  database: Database,
  plan: AnswerPlan,
  {eventId, intentId, userId}: {eventId: string; intentId: string; userId: string},
) {
  const totalOf = (id = '') => eventPurposeOf(readIntent(database, id))?.totalInCents
  const registered = totalOf(findRegisteredHold(database, eventId, userId, plan)?.intentId)
  // An older app doesn't say which total it shows.
  if (intentId && registered !== undefined && totalOf(intentId) !== registered)
    throw totalOutdated()
}

/** Registers a party with the saved card that was chosen for it. */
export function payWithSavedCard(
  database: Database,
  plan: AnswerPlan,
  place: {eventId: string; intentId: string; savedCardId: string; userId: string},
) {
  const {eventId, savedCardId, userId} = place
  const reservations = readReservations(database, eventId)[userId] ?? {}
  // An older app doesn't say which total it shows: there is one alone.
  const intentId = place.intentId || (Object.keys(reservations)[0] ?? '')
  const intent = reservations[intentId] ? readIntent(database, intentId) : null
  const purpose = eventPurposeOf(intent)
  if (!intent || !purpose || intent.amount !== undefined || !isSameParty(plan, purpose)) {
    throw totalOutdated()
  }
  if (reservations[intentId]?.cardId !== savedCardId)
    throw failedPrecondition('Choose a card first')
  const {error} = confirmIntent(database, intent, {offSession: true, paymentMethodId: savedCardId})
  if (!error) return
  const isAsking = error.code === 'authentication_required'
  const reason = isAsking ? {reason: 'authentication-required'} : undefined
  throw new FunctionError('failed-precondition', describeRefusal(error)[0], reason)
}

/** Nobody can pay them any more, not even in a sheet or on a bank's page that is still open. */
function cancelCheckouts(database: Database, eventId: string, intents: readonly Intent[]) {
  for (const intent of intents) {
    const {userId = ''} = eventPurposeOf(intent) ?? {}
    database.write({[reservationPath(eventId, userId, intent.id)]: null})
    cancelIntent(database, intent)
  }
}

/** Gives up places that nobody paid for in time. */
export function releaseExpiredReservations(database: Database) {
  for (const eventId of Object.keys(database.read<object>('eventReservations') ?? {})) {
    for (const [userId, reservations] of Object.entries(readReservations(database, eventId))) {
      for (const [intentId, {expiresAt}] of Object.entries(reservations)) {
        if (expiresAt > Date.now()) continue
        database.write({[reservationPath(eventId, userId, intentId)]: null})
        const intent = readIntent(database, intentId)
        if (intent && isOpen(intent)) cancelIntent(database, intent)
      }
    }
  }
}
