/*
 * Tells one party what a new event date means for its payment, and does nothing if there is no
 * event. Parties that are no longer registered are handled first, then those with nothing left to
 * pay drop out. For the rest, the `charge` of their phase selects the waitlist text or a text with
 * a charge day, which is also stored in the hold.
 */
import {notifyRemovedGuest} from '../../events/notifyOfEvent.ts'
import type {World} from '../../World.ts'
import {notifyOfBilling} from '../billingDay.ts'
import {findPartyPhase, partyPhases} from './partyPhase.ts'
import type {ReadParty} from './readParty.ts'
import {chargeDayWithNotice, notifyOfCharge} from './notifyOfCharge.ts'

/**
 * Notifies a user about the new date of an event that was over. Users who left get a refund, and those who
 * haven't paid get time to cancel.
 */
export function notifyOfNewDate(world: World, party: ReadParty, {hasLeft = false} = {}) {
  const {event, eventId, facts, userId} = party
  if (!event) return
  if (!facts.isRegistered) {
    if (hasLeft) notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded: true})
    return
  }
  if (facts.paymentState === 'none' || facts.paymentState === 'paid') return
  if (facts.priceInCents === 0) return
  const {charge} = partyPhases[findPartyPhase(facts)]
  // No day can be named here, because the charge depends on getting a place. Nothing is written to
  // the hold.
  if (charge === 'withPlace') {
    const toText = () =>
      [
        'This event has a new date, and you are still on the waitlist. If you get a place, your card is charged, unless you cancel before.',
        'イベントの日時が変わりました。キャンセル待ちは続いています。参加が確定するとお支払いが行われます。不要な場合は、その前にキャンセルしてください。',
      ] as const
    notifyOfBilling(world, {billedAt: 0, event: {...event, eventId}, toText, userId})
  } else if (charge === 'now' || charge === 'later') {
    // A party whose billing day has already passed isn't charged at once: `chargeDayWithNotice`
    // takes the later of that day and the end of the notice period.
    notifyOfCharge(world, party, chargeDayWithNotice(party), day => [
      `This event has a new date, and you keep your place. Your card is charged on ${day('en-US')}, unless you cancel before.`,
      `イベントの日時が変わりました。参加登録は残っています。キャンセルしない場合、${day('ja-JP')}にお支払いが行われます。`,
    ])
  }
}
