import {DAY} from '../../durations.ts'
import type {World} from '../../World.ts'
import {notifyOfBilling, shortenCancellationPeriod} from '../billingDay.ts'
import type {BillingNotice} from '../billingDay.ts'
import {holdPath} from './eventHolds.ts'
import type {ReadParty} from './readParty.ts'

/**
 * The billing day, or a day from now, so that users who didn't expect a charge can cancel. They have less time
 * if the event starts before.
 */
export const chargeDayWithNotice = ({event, facts}: ReadParty) =>
  Math.max(facts.billedAt, shortenCancellationPeriod(Date.now() + DAY, event ?? {}))

/** Notifies the user on which day their card will be charged, and stores that day as agreed. */
export function notifyOfCharge(
  world: World,
  {event, eventId, hold, userId}: ReadParty,
  billedAt: number,
  toText: BillingNotice['toText'],
) {
  const {billedAt: _, place: __, ...otherFields} = hold
  world.database.write({[holdPath(eventId, userId)]: {...otherFields, billedFrom: billedAt}})
  notifyOfBilling(world, {billedAt, event: {...event, eventId}, toText, userId})
}
