import {answerEvent, planAnswer} from '../../events/answerEvent.ts'
import {listActiveReservations} from '../../events/places.ts'
import {FunctionError, failedPrecondition} from '../../FunctionError.ts'
import {applyEventPayment} from '../../payments/eventPayments.ts'
import {
  payWithSavedCard,
  requireSameTotal,
  reserveParty,
} from '../../payments/events/reserveParty.ts'
import {readCustomer} from '../../payments/paymentRecords.ts'
import {requireSameMode} from '../../payments/payoutAccounts.ts'
import {createEphemeralKey, readPaymentMethod} from '../../payments/provider/provider.ts'
import {enforceLimit, readId, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireCustomer} from '../payments/paymentFunctions.ts'
import {readGuests} from './eventFunctions.ts'
import {requireEvent} from './requireEvent.ts'

/** Plans the registration of the caller and their guests. The app recognizes errors by their message. */
function planParty(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {event, eventId} = requireEvent(payload, call)
  const {userId} = person
  const registrationTypeId = readText(payload, 'registrationTypeId')
  const request = {going: 'yes', guests: readGuests(payload), registrationTypeId, userId} as const
  const plan = planAnswer(call.world.database, event, request, person)
  if (typeof plan === 'string') throw new FunctionError('failed-precondition', plan)
  return {event, eventId, person, plan, request, userId}
}

/** Reserving places requires a valid card, and is limited per day. */
function requireCard(call: Call, place: {cardId: string; customerId: string; eventId: string}) {
  const {cardId, customerId, eventId} = place
  const {userId} = requirePerson(call)
  const {database} = call.world
  const card = readPaymentMethod(database, cardId)
  if (!card || (card.customerId && card.customerId !== customerId))
    throw failedPrecondition('Choose a card first')
  const isNew = listActiveReservations(database, eventId, userId).length === 0
  if (isNew) enforceLimit(call, 'keptPlaces', {key: `${userId} ${eventId}`})
}

export const eventPaymentFunctions = {
  /** Completes a purchase. The registration is confirmed only when this call succeeds. */
  'events-saveEventPayment': (payload, call) => {
    const intentId = payload.intentId ? readId(payload, 'intentId') : ''
    applyEventPayment(call.world, intentId)
    const {event, eventId, person, plan, request, userId} = planParty(payload, call)
    const {database} = call.world
    const savedCardId = readCustomer(database, userId).paymentMethod?.id ?? ''
    if (plan.isUnpaid) payWithSavedCard(database, plan, {eventId, intentId, savedCardId, userId})
    else {
      requireSameTotal(database, plan, {eventId, intentId, userId})
      // If the price has dropped to zero in the meantime, no payment is needed.
      answerEvent(database, event, request, person)
    }
    return {}
  },

  'stripe-createEventPaymentIntent': (payload, call) => {
    const {event, eventId, plan, userId} = planParty(payload, call)
    const {database} = call.world
    const customerId = requireCustomer(call)
    if (event.communityId) requireSameMode(database, event.communityId, userId)
    const cardId = readId(payload, 'paymentMethodId')
    if (plan.isUnpaid) requireCard(call, {cardId, customerId, eventId})
    return reserveParty(database, event, plan, {cardId, customerId, userId})
  },
} satisfies Callables

export const eventPaymentCreateTypes = {
  stripeCustomerEphemeralKey: (_, call) => {
    requireCustomer(call)
    return {customerEphemeralKeySecret: createEphemeralKey()}
  },
} satisfies Callables
