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
 * Who has more time to cancel than their Activity says finds the new day there. As the last one that they
 * could read, it holds from now on.
 */
function correctCancellationDay(
  world: World,
  {event, eventId, facts, hold, shortenedTo, userId}: ReadParty,
) {
  const {billedAt} = facts
  const toldDay = hold.billedAt ?? hold.billedFrom
  if (toldDay === undefined || billedAt <= Math.max(toldDay, facts.now)) return
  const isShortened = shortenedTo !== undefined
  world.database.write({
    [`${holdPath(eventId, userId)}/billedAt`]: isShortened ? billedAt : null,
    ...(!isShortened && {[`${holdPath(eventId, userId)}/billedFrom`]: billedAt}),
  })
  const say = (day: (language: string) => string) =>
    [
      `You can cancel with a full refund before ${day('en-US')}.`,
      `${day('ja-JP')}までは、全額返金でキャンセルできます。`,
    ] as const
  correctBillingNotice(world, {billedAt, event: {...event, eventId}, say, userId}, toldDay)
}

/** Who has less time to cancel than they were told hears of it, once. */
function updateCancellationDay(world: World, party: ReadParty) {
  const {event, eventId, facts, hold, shortenedTo, userId} = party
  if (!event) return
  if (shortenedTo === undefined || shortenedTo === hold.billedAt) {
    correctCancellationDay(world, party)
    return
  }
  world.database.write({[`${holdPath(eventId, userId)}/billedAt`]: shortenedTo})
  const say = (day: (language: string) => string) =>
    [
      `This event was moved to an earlier time. You can cancel with a full refund before ${day('en-US')}.`,
      `イベントの日時が早まりました。${day('ja-JP')}までは、全額返金でキャンセルできます。`,
    ] as const
  notifyOfBilling(world, {billedAt: facts.billedAt, event: {...event, eventId}, say, userId})
}

/** From now on it is a free place, whatever others pay. */
function makeFree({database}: World, {answer, eventId, hold, intent, userId}: ReadParty) {
  const path = paymentPath(hold.groupId, eventId, userId)
  const guestIds = Object.keys(answer?.guests ?? {})
  database.write({
    [`${holdPath(eventId, userId)}/intentId`]: noIntent,
    [`${path}/discountPercent`]: null,
    [`${path}/guestPrices`]: Object.fromEntries(guestIds.map(id => [id, {priceInCents: 0}])),
    [`${path}/priceInCents`]: 0,
    [`${path}/status`]: 'scheduled',
  })
  releaseIntent(database, intent)
}

function close({database}: World, {eventId, facts, hold, payment, userId}: ReadParty) {
  const isUnpaid = facts.money === 'held' || facts.money === 'promised'
  database.write({
    [`${holdPath(eventId, userId)}/isOver`]: true,
    ...(isUnpaid && {
      [`${holdPath(eventId, userId)}/payment`]: payment,
      [paymentPath(hold.groupId, eventId, userId)]: null,
    }),
  })
}

/** They may still get it back, should the event take place another day. */
function keepPayment({database}: World, {event, eventId, hold, userId}: ReadParty) {
  if (hold.hasLeft) return
  const kept = event && ({...hold, hasLeft: true, isOver: true} satisfies Hold)
  database.write({[holdPath(eventId, userId)]: kept})
}

/** Everything stands as before the end, and whose money that concerns hears of it first. */
function reopen(world: World, {eventId, hold, userId}: ReadParty) {
  const {hasLeft = false, isOver: _, payment, place, ...rest} = hold
  const again: Hold = {...rest, ...(place !== 'late' && {place})}
  const path = paymentPath(hold.groupId, eventId, userId)
  // Hosts may have set a price since.
  const {guestPrices, ...set} = world.database.read<EventPayment>(path) ?? {}
  const prices = {...payment?.guestPrices, ...guestPrices}
  world.database.write({
    [holdPath(eventId, userId)]: again,
    ...(payment && {[path]: {...payment, ...set, guestPrices: prices}}),
  })
  notifyOfNewDate(world, readParty(world.database, eventId, userId, again), {hasLeft})
  const current = readHold(world.database, eventId, userId)
  if (current) updatePartyPayment(world, eventId, userId, current)
}

const stepHandlers: Record<PartyStep, (world: World, party: ReadParty) => void> = {
  charge: (world, party) => {
    updateCancellationDay(world, party)
    chargeParty(world, party)
  },
  close,
  endPlace: ({database}, {eventId, userId}) =>
    database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null}),
  keep: keepPayment,
  keepDay: updateCancellationDay,
  lowerDebt,
  none: () => {},
  postpone: ({database}, party) => postponePayment(database, party),
  release: ({database}, party) => releaseParty(database, party),
  reopen,
  spare: makeFree,
}

/** What they read of their place is a fact of the moment: the event may be moved afterwards. */
function recordPlace({database}: World, {event, eventId, facts, hold, userId}: ReadParty) {
  const {hasPlace, isHost, isLate, money} = facts
  if (!event || !facts.isRegistered || facts.isClosed || hold.place === 'late') return
  const losesPaid = money === 'taken' && (event.timestamp ?? 0) <= facts.now
  const withoutPlace = losesPaid ? 'late' : 'awaited'
  const asGuest = isLate ? 'late' : null
  // Who hosts no more is a guest like others once they have heard what it costs.
  const withPlace = isHost || hold.place === 'hosting' ? 'hosting' : asGuest
  const place = hasPlace ? withPlace : withoutPlace
  if (place === (hold.place ?? null)) return
  database.write({[`${holdPath(eventId, userId)}/place`]: place})
}

/** Does with a party's money what this moment asks for. */
export function updatePartyPayment(world: World, eventId: string, userId: string, hold: Hold) {
  const party = readParty(world.database, eventId, userId, hold)
  recordPlace(world, party)
  const {charge: next, step} = partyPhases[findPartyPhase(party.facts)]
  const isCharged = next === 'now' || next === 'later'
  if (hold.place === 'hosting' && isCharged && party.facts.priceInCents > 0) {
    notifyOfCharge(world, party, chargeDayWithNotice(party), day => [
      `You no longer host this event, and keep your place. Your card is charged on ${day('en-US')}, unless you cancel before.`,
      `このイベントのホストではなくなりましたが、参加登録は残っています。キャンセルしない場合、${day('ja-JP')}にお支払いが行われます。`,
    ])
  } else stepHandlers[step](world, party)
}
