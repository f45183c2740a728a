import type {Database} from '../../database/Database.ts'
import {MINUTE} from '../../durations.ts'
import type {AnswerPlan} from '../../events/answerEvent.ts'
import {readAttendance} from '../../events/eventRecords.ts'
import type {Attendance, EventRecord} from '../../events/eventRecords.ts'
import {
  listKept,
  listWaiting,
  partySize,
  readReservations,
  reservationsPath,
} from '../../events/places.ts'
import {findPrices, readEventPayment} from '../../events/prices.ts'
import {FunctionError} from '../../FunctionError.ts'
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
import {describeRefusal} from '../provider/refusalTexts.ts'
import {eventPurposeOf} from './eventHolds.ts'
import type {EventPurpose} from './eventHolds.ts'
import {billParty} from './readParty.ts'

/** How long places are kept for whoever pays. */
const patience = 10 * MINUTE

export const reservationPath = (eventId: string, userId: string, intentId: string) =>
  `${reservationsPath(eventId)}/${userId}/${intentId}`

const guestIds = (guests: Attendance['guests']) =>
  Object.keys(guests ?? {})
    .toSorted()
    .join()

const isForParty = ({answer, type}: AnswerPlan, purpose: EventPurpose) =>
  purpose.registrationTypeId === type.id && guestIds(purpose.guests) === guestIds(answer.guests)

/**
 * Keeps the places of a party and answers what it has to pay and with which secret. The same party gets
 * the same answer again; once its card is good, there is nothing left to pay.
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
  }
  if (!plan.isUnpaid) return nothingToPay

  const {discount, guestPrices, listPrice} = findPrices(database, {answer, event, type, userId})
  const totalInCents = eventPrice.priceInCents
  const billingTime = findBillingTime(database, event)
  const billedAt = billingTime > Date.now() ? billingTime : undefined
  const own = findIntents(database, intent => {
    const purpose = eventPurposeOf(intent)
    return (
      purpose?.userId === userId &&
      purpose.eventId === eventId &&
      purpose.totalInCents === totalInCents &&
      // Another ticket's price may add up to the same, and they owe what they have read of each.
      purpose.agreed?.priceInCents === listPrice &&
      purpose.agreed.discountPercent === discount &&
      purpose.billedAt === billedAt &&
      !purpose.isCharge &&
      isForParty(plan, purpose)
    )
  })

  const place = {[userId]: {...answer, timestampLastModified: Date.now()}}
  const waitsForPlace = listWaiting(event, {
    ...readAttendance(database, eventId),
    ...place,
  }).includes(userId)
  // Money can be held for days only: whoever pays later leaves a card.
  const isLater = waitsForPlace || billedAt !== undefined
  const amount = isLater ? undefined : totalInCents
  const intent =
    own.find(known => isOpen(known) && known.amount === amount) ??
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
          priceWasAdjusted: readEventPayment(database, event, userId)?.priceWasAdjusted,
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
  database.write({
    [reservationPath(eventId, userId, intent.id)]: {
      cardId,
      // Whoever asks again and again keeps the places no longer.
      expiresAt: Math.min(Date.now() + patience, ...kept.map(({expiresAt}) => expiresAt)),
      registrationTypeId: type.id,
      size: partySize(answer),
    },
  })
  return {
    eventPrice,
    [isLater ? 'setupIntentClientSecret' : 'paymentIntentClientSecret']: intent.secret,
  }
}

/** Registers a party with the saved card that was chosen for it. */
export function payWithSavedCard(
  database: Database,
  plan: AnswerPlan,
  {eventId, savedCardId, userId}: {eventId: string; savedCardId: string; userId: string},
) {
  const reservations = readReservations(database, eventId)[userId] ?? {}
  const latestFirst = Object.entries(reservations).toSorted(
    ([, one], [, other]) => other.expiresAt - one.expiresAt,
  )
  for (const [intentId, {cardId}] of latestFirst) {
    const intent = readIntent(database, intentId)
    const purpose = eventPurposeOf(intent)
    if (!intent || !purpose || intent.amount !== undefined || !isForParty(plan, purpose)) continue
    if (cardId !== savedCardId) break
    const {error} = confirmIntent(database, intent, {
      offSession: true,
      paymentMethodId: savedCardId,
    })
    if (error) throw new FunctionError('failed-precondition', describeRefusal(error)[0])
    return
  }
  throw new FunctionError('failed-precondition', 'Choose a card first')
}

/** Gives up places that nobody paid for in time. */
export function endReservations(database: Database) {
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
