import {DAY} from '../../durations.ts'
import type {World} from '../../World.ts'
import {notifyOfBilling} from '../billingDay.ts'
import type {BillingNews} from '../billingDay.ts'
import {holdPath} from './eventHolds.ts'
import type {ReadParty} from './readParty.ts'

/** Whoever didn't expect to pay has a day to cancel. */
export const chargeDayWithNotice = ({facts}: ReadParty) =>
  Math.max(facts.billedAt, Date.now() + DAY)

/** Tells somebody on which day their card is charged: that day holds from now on. */
export function notifyOfCharge(
  world: World,
  {event, eventId, hold, userId}: ReadParty,
  billedAt: number,
  say: BillingNews['say'],
) {
  const {billedAt: _, place: __, ...known} = hold
  world.database.write({[holdPath(eventId, userId)]: {...known, billedFrom: billedAt}})
  notifyOfBilling(world, {billedAt, event: {...event, eventId}, say, userId})
}
