import type {Database} from '../../database/Database.ts'
import {MINUTE} from '../../durations.ts'
import type {AnswerPlan} from '../../events/answerEvent.ts'
import {readAnswer, readAttendance} from '../../events/eventRecords.ts'
import type {Attendance, EventRecord} from '../../events/eventRecords.ts'
import {
  listActiveReservations,
  listWaiting,
  partySize,
  readReservations,
  reservationsPath,
} from '../../events/places.ts'
import {findPrices} from '../../events/prices.ts'
import {failedPrecondition, FunctionError} from '../../FunctionError.ts'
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

/** How long places are reserved during checkout. */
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

/**
 * The hold of a party that is already registered with the same ticket type and guests, possibly from another
 * device and with another total.
 */
function findRegisteredHold(database: Database, eventId: string, userId: string, plan: AnswerPlan) {
  const answer = readAnswer(database, eventId, userId)
  const isRegistered = answer?.going === 'yes' && isSameParty(plan, answer)
  return isRegistered ? readHold(database, eventId, userId) : null
}

const findCheckouts = (database: Database, eventId: string, userId: string) =>
  findIntents(database, intent => {
    const purpose = eventPurposeOf(intent)
    const isOfUser = purpose?.userId === userId && purpose.eventId === eventId
    return isOfUser && !purpose.isCharge && isOpen(intent)
  })

/** The price that a registered party has agreed to pay. */
function findRegisteredPrice(
  database: Database,
  eventId: string,
  userId: string,
  plan: AnswerPlan,
) {
  const hold = findRegisteredHold(database, eventId, userId, plan)
  const {facts, partyDetails} = hold ? readParty(database, eventId, userId, hold) : {}
  if (!facts?.priceInCents || !partyDetails || facts.isHost) return undefined
  const {priceInCents} = facts
  const bill = billParty(database, partyDetails)
  const applicationFeeInCents = priceInCents - bill.basePriceInCents - bill.guestsPriceInCents
  return {...bill, applicationFeeInCents, priceInCents}
}

/**
 * Reserves the places of a party, and returns its price and the client secret of a payment intent. Repeated
 * requests for the same prices return the same intent; a request for other prices cancels the previous one.
 * After registration there is nothing left to pay.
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
  // A card authorization lasts only a few days, so later charges use a setup intent.
  const isChargedLater = waitsForPlace || billedAt !== undefined
  const amount = isChargedLater ? undefined : totalInCents
  const openIntent = open.find(({purpose, ...intent}) => {
    const {agreed, ...purposeFields} = purpose as EventPurpose
    return (
      intent.amount === amount &&
      intent.currency === eventPrice.currency &&
      purposeFields.totalInCents === totalInCents &&
      purposeFields.billedAt === billedAt &&
      // Other prices can add up to the same total, but the user agrees to each price.
      agreed?.priceInCents === listPrice &&
      agreed.discountPercent === discount &&
      isSameParty(plan, purposeFields) &&
      Object.entries(guestPrices).every(
        ([id, {priceInCents}]) => agreed.guestPrices?.[id]?.priceInCents === priceInCents,
      )
    )
  })
  const intent =
    openIntent ??
    createIntent(database, {
      amount,
      capturesLater: !isChargedLater,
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
  const reservations = listActiveReservations(database, eventId, userId)
  cancelCheckouts(
    database,
    eventId,
    open.filter(({id}) => id !== openIntent?.id),
  )
  database.write({
    [reservationPath(eventId, userId, intent.id)]: {
      cardId,
      // Repeated requests don't extend the reservation.
      expiresAt: Math.min(
        Date.now() + reservationDuration,
        ...reservations.map(({expiresAt}) => expiresAt),
      ),
      registrationTypeId: type.id,
      size: partySize(answer),
    },
  })
  return {
    eventPrice,
    intentId: intent.id,
    [isChargedLater ? 'setupIntentClientSecret' : 'paymentIntentClientSecret']: intent.secret,
  }
}

const totalOutdated = () => {
  const reason = {reason: 'total-outdated'}
  return new FunctionError('failed-precondition', 'The total has changed', reason)
}

/**
 * Refuses if the user has registered on another device for another total, so that they see that total first.
 */
export function requireSameTotal(
  database: Database,
  plan: AnswerPlan,
  {eventId, intentId, userId}: {eventId: string; intentId: string; userId: string},
) {
  const totalOf = (id = '') => eventPurposeOf(readIntent(database, id))?.totalInCents
  const registered = totalOf(findRegisteredHold(database, eventId, userId, plan)?.intentId)
  // Older app versions don't send an intent id.
  if (intentId && registered !== undefined && totalOf(intentId) !== registered)
    throw totalOutdated()
}

/** Registers a party with the user's saved card. */
export function payWithSavedCard(
  database: Database,
  plan: AnswerPlan,
  request: {eventId: string; intentId: string; savedCardId: string; userId: string},
) {
  const {eventId, savedCardId, userId} = request
  const reservations = readReservations(database, eventId)[userId] ?? {}
  // Older app versions don't send an intent id, but have only one.
  const intentId = request.intentId || (Object.keys(reservations)[0] ?? '')
  const intent = reservations[intentId] ? readIntent(database, intentId) : null
  const purpose = eventPurposeOf(intent)
  if (!intent || !purpose || intent.amount !== undefined || !isSameParty(plan, purpose)) {
    throw totalOutdated()
  }
  if (reservations[intentId]?.cardId !== savedCardId)
    throw failedPrecondition('Choose a card first')
  const {error} = confirmIntent(database, intent, {offSession: true, paymentMethodId: savedCardId})
  if (!error) return
  const needsAuthentication = error.code === 'authentication_required'
  const reason = needsAuthentication ? {reason: 'authentication-required'} : undefined
  throw new FunctionError('failed-precondition', describeRefusal(error)[0], reason)
}

/** Cancels open intents, so that a payment sheet or bank page that is still open can't complete them. */
function cancelCheckouts(database: Database, eventId: string, intents: readonly Intent[]) {
  for (const intent of intents) {
    const {userId = ''} = eventPurposeOf(intent) ?? {}
    database.write({[reservationPath(eventId, userId, intent.id)]: null})
    cancelIntent(database, intent)
  }
}

/** Releases reservations that weren't paid in time. */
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
