import {HOUR} from '../durations.ts'
import {authenticateIntent, readIntent} from '../payments/provider/provider.ts'
import type {EventScene, Told} from './EventScene.ts'
import {clock} from './histories.ts'
import type {Card} from './PlayedWorld.ts'

/** What people do with the app to pay for a place and to give it up. */

type BankAnswer = 'later' | 'no' | 'yes'

export type Purchase = {
  bank: BankAnswer
  card: Card | 'the saved card'
  count: number
  type: string
}

type Offer = {
  eventPrice: {applicationFeeInCents: number; basePriceInCents: number; guestsPriceInCents: number}
  paymentIntentClientSecret?: string
  setupIntentClientSecret?: string
}

/** The day that a checkout names now. */
export const findLastDay = ({event}: EventScene) => {
  const {billingCutoffHours: hours, timestamp = 0} = event ?? {}
  return hours === -1 ? 0 : timestamp - (hours || 12) * HOUR
}

const listParty = (scene: EventScene, name: string, {count, type}: Purchase) => {
  const former = Object.keys(scene.answerOf(name).guests ?? {}).map(id => [id, null])
  const coming = Array.from({length: count}, (_, index) => [`g${index}`, {fullName: 'Guest'}])
  return {guests: Object.fromEntries([...former, ...coming]), registrationTypeId: type}
}

export async function buy(scene: EventScene, name: string, purchase: Purchase) {
  // Whoever registers for an event that is over is asked whether they mean it: not played here.
  if (scene.isOver() || !scene.event) return
  scene.buyer = name
  const {bank, card, count, type} = purchase
  const savedCardId = scene.savedCardId(name)
  const paymentMethodId = card === 'the saved card' ? savedCardId : scene.newCard(card)
  const known = scene.answerOf(name)
  const party = listParty(scene, name, purchase)
  const {answer: offer} = await scene.act<Offer>(name, 'stripe-createEventPaymentIntent', {
    ...party,
    paymentMethodId,
  })
  if (!offer) return
  const secret = offer.paymentIntentClientSecret || offer.setupIntentClientSecret
  const guest = scene.guest(name)
  if (!secret) {
    const {refused} = await scene.answer(name, 'yes', party)
    if (refused || (known.going === 'yes' && known.registrationTypeId === type)) return
    const isFree = !scene.event.registrationTypes?.[type]?.priceInCents
    Object.assign(guest, {isFree: isFree || scene.isSpared(name), told: undefined})
    return
  }
  const {applicationFeeInCents, basePriceInCents, guestsPriceInCents} = offer.eventPrice
  const told = {
    each: count && guestsPriceInCents / count,
    fee: applicationFeeInCents,
    firstUntil: findLastDay(scene),
    own: basePriceInCents,
    ticket: scene.event.registrationTypes?.[type],
    until: findLastDay(scene),
  }
  const isSaved = offer.setupIntentClientSecret && paymentMethodId === savedCardId
  const intent = isSaved ? null : scene.confirm(secret, paymentMethodId)
  // Paid by another card, the bank's question is answered.
  if (intent && guest.asked?.intentId === intent.id) guest.asked = undefined
  if (intent?.status === 'requires_action') {
    guest.asked = {intentId: intent.id, party, told}
    if (bank !== 'later') await answerBank(scene, name, bank)
  } else if (!intent?.error) await finish(scene, name, party, told)
}

export async function answerBank(scene: EventScene, name: string, answer: BankAnswer) {
  const guest = scene.guest(name)
  const {database} = scene.world
  const intent = guest.asked && readIntent(database, guest.asked.intentId)
  if (!guest.asked || !intent) return
  const {party, told} = guest.asked
  scene.buyer = name
  guest.asked = undefined
  const {status} = authenticateIntent(database, intent, answer === 'yes')
  // The device reads of a purchase that was given up meanwhile.
  const isDone = status === 'requires_capture' || status === 'succeeded'
  if (isDone) await finish(scene, name, party, told)
}

/** Only this answer says that somebody is registered. */
async function finish(
  scene: EventScene,
  name: string,
  party: {registrationTypeId: string},
  told: Told,
) {
  const {refused} = await scene.act(name, 'events-saveEventPayment', party)
  if (refused) return
  Object.assign(scene.guest(name), {
    isFree: false,
    isLate: false,
    outsideSince: undefined,
    redatedAt: undefined,
    told: {
      ...told,
      // Who waits is told no day.
      until: scene.listPlaced().includes(name) ? told.until : 0,
    },
  })
  scene.promise('who reads that they are registered is', scene.isComing(name), name)
}

export async function cancel(scene: EventScene, name: string) {
  const {isFree, isGone, placedSince, told} = scene.guest(name)
  const isUsed = isGone || scene.answerOf(name).checkedIn || scene.isOver() || scene.event?.canceled
  const isInTime = !placedSince || clock.time < (told?.until ?? 0)
  const mayCancel = scene.isComing(name) && !isFree && !isUsed && isInTime
  const {refused} = await scene.answer(name, '')
  const isKept = !refused || !mayCancel
  scene.promise('people can cancel as long as they were told', isKept, `${name}: ${refused}`)
}
