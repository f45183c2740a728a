import type {EventPayment} from '../../events/prices.ts'
import type {World} from '../../World.ts'
import {correctBillingNotice, notifyOfBilling} from '../billingDay.ts'
import {chargeParty, lowerDebt} from './chargeParty.ts'
import {holdPath, noIntent, paymentPath, readHold} from './eventHolds.ts'
import type {Hold} from './eventHolds.ts'
import {postponePayment, releaseIntent, releaseParty} from './refund.ts'
import {findPartyPhase, partyPhases} from './partyPhase.ts'
import type {PartyStep} from './partyPhase.ts'
import {readParty} from './readParty.ts'
import type {ReadParty} from './readParty.ts'
import {chargeDayWithNotice, notifyOfCharge} from './notifyOfCharge.ts'
import {notifyOfNewDate} from './notifyOfNewDate.ts'

/**
 * Updates the cancellation deadline in the user's Activity, without a push, when it moves to a later day. The
 * new day then counts as agreed, because it is the last one that the user could read.
 */
function correctCancellationDay(
  world: World,
  {event, eventId, facts, hold, shortenedTo, userId}: ReadParty,
) {
  const {billedAt} = facts
  const agreedDay = hold.billedAt ?? hold.billedFrom
  if (agreedDay === undefined || billedAt <= Math.max(agreedDay, facts.now)) return
  const isShortened = shortenedTo !== undefined
  world.database.write({
    [`${holdPath(eventId, userId)}/billedAt`]: isShortened ? billedAt : null,
    ...(!isShortened && {[`${holdPath(eventId, userId)}/billedFrom`]: billedAt}),
  })
  const toText = (day: (language: string) => string) =>
    [
      `You can cancel with a full refund before ${day('en-US')}.`,
      `${day('ja-JP')}までは、全額返金でキャンセルできます。`,
    ] as const
  correctBillingNotice(world, {billedAt, event: {...event, eventId}, toText, userId}, agreedDay)
}

/** Notifies the user once if the cancellation deadline moves to an earlier day. */
function updateCancellationDay(world: World, party: ReadParty) {
  const {event, eventId, facts, hold, shortenedTo, userId} = party
  if (!event || facts.priceInCents === 0) return
  if (shortenedTo === undefined || shortenedTo === hold.billedAt) {
    correctCancellationDay(world, party)
    return
  }
  world.database.write({[`${holdPath(eventId, userId)}/billedAt`]: shortenedTo})
  const toText = (day: (language: string) => string) =>
    [
      `This event was moved to an earlier time. You can cancel with a full refund before ${day('en-US')}.`,
      `イベントの日時が早まりました。${day('ja-JP')}までは、全額返金でキャンセルできます。`,
    ] as const
  notifyOfBilling(world, {billedAt: facts.billedAt, event: {...event, eventId}, toText, userId})
}

/** Makes the place free, and cancels or refunds its payment. */
export function makeFree({database}: World, {answer, eventId, hold, intent, userId}: ReadParty) {
  const path = paymentPath(hold.groupId, eventId, userId)
  const guestIds = Object.keys(answer?.guests ?? {})
  database.write({
    [`${holdPath(eventId, userId)}/charge`]: null,
    [`${holdPath(eventId, userId)}/intentId`]: noIntent,
    [`${path}/discountPercent`]: null,
    [`${path}/guestPrices`]: Object.fromEntries(guestIds.map(id => [id, {priceInCents: 0}])),
    [`${path}/priceInCents`]: 0,
    [`${path}/status`]: 'scheduled',
  })
  releaseIntent(database, intent)
}

function closePayment({database}: World, {eventId, facts, hold, payment, userId}: ReadParty) {
  const isUnpaid = facts.paymentState === 'held' || facts.paymentState === 'cardSaved'
  database.write({
    [`${holdPath(eventId, userId)}/isOver`]: true,
    ...(isUnpaid && {
      [`${holdPath(eventId, userId)}/payment`]: payment,
      [paymentPath(hold.groupId, eventId, userId)]: null,
    }),
  })
}

/**
 * Keeps the payment of a user who was removed after the event: it is refunded if the event gets a new date.
 */
function keepPayment({database}: World, {event, eventId, hold, userId}: ReadParty) {
  if (hold.hasLeft) return
  const keptHold = event && ({...hold, hasLeft: true, isOver: true} satisfies Hold)
  database.write({[holdPath(eventId, userId)]: keptHold})
}

/**
 * Continues with the payments of an event that was over and has a new date. Users who will be charged or
 * refunded are notified first.
 */
function reopenPayment(world: World, {eventId, hold, userId}: ReadParty) {
  const {hasLeft = false, isOver: _, payment, place, ...rest} = hold
  const reopenedHold: Hold = {...rest, ...(place !== 'late' && {place})}
  const path = paymentPath(hold.groupId, eventId, userId)
  // A host may have set a price in the meantime.
  const {guestPrices, ...currentPayment} = world.database.read<EventPayment>(path) ?? {}
  const prices = {...payment?.guestPrices, ...guestPrices}
  world.database.write({
    [holdPath(eventId, userId)]: reopenedHold,
    ...(payment && {[path]: {...payment, ...currentPayment, guestPrices: prices}}),
  })
  notifyOfNewDate(world, readParty(world.database, eventId, userId, reopenedHold), {hasLeft})
  const current = readHold(world.database, eventId, userId)
  if (current) updatePartyPayment(world, eventId, userId, current)
}

const stepHandlers: Record<PartyStep, (world: World, party: ReadParty) => void> = {
  charge: (world, party) => {
    updateCancellationDay(world, party)
    chargeParty(world, party)
  },
  close: closePayment,
  keepPayment,
  lowerDebt,
  makeFree,
  none: () => {},
  postpone: ({database}, party) => postponePayment(database, party),
  release: ({database}, party) => releaseParty(database, party),
  removePlace: ({database}, {eventId, userId}) =>
    database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null}),
  reopen: reopenPayment,
  updateCancellationDay,
}

/** Stores what the user was told about their place, because the event's date may change later. */
function recordPlace({database}: World, {event, eventId, facts, hold, userId}: ReadParty) {
  const {hasPlace, isHost, isLate, paymentState} = facts
  if (!event || !facts.isRegistered || facts.isClosed || hold.place === 'late') return
  const losesPaid = paymentState === 'paid' && (event.timestamp ?? 0) <= facts.now
  const withoutPlace = losesPaid ? 'late' : 'awaited'
  const asGuest = isLate ? 'late' : null
  // A former host stays `hosting` until they are notified of the price.
  const withPlace = isHost || hold.place === 'hosting' ? 'hosting' : asGuest
  const place = hasPlace ? withPlace : withoutPlace
  if (place === (hold.place ?? null)) return
  database.write({[`${holdPath(eventId, userId)}/place`]: place})
}

/** Charges, refunds or cancels the payment of a party, depending on its current phase. */
export function updatePartyPayment(world: World, eventId: string, userId: string, hold: Hold) {
  const party = readParty(world.database, eventId, userId, hold)
  recordPlace(world, party)
  const {charge: nextCharge, step} = partyPhases[findPartyPhase(party.facts)]
  const isCharged = nextCharge === 'now' || nextCharge === 'later'
  if (hold.place === 'hosting' && isCharged && party.facts.priceInCents > 0) {
    notifyOfCharge(world, party, chargeDayWithNotice(party), day => [
      `You no longer host this event, and keep your place. Your card is charged on ${day('en-US')}, unless you cancel before.`,
      `このイベントのホストではなくなりましたが、参加登録は残っています。キャンセルしない場合、${day('ja-JP')}にお支払いが行われます。`,
    ])
  } else stepHandlers[step](world, party)
}
