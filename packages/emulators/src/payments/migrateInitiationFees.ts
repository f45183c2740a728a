import type {World} from '../World.ts'
import {isLive, subscriptionsPath} from './memberships.ts'
import {readAssignedPlanId} from './paymentRecords.ts'
import type {Subscription} from './paymentRecords.ts'

/**
 * Where earlier versions stored the initiation fees that members agreed to during a free trial, by
 * subscription and plan.
 */
const oldFeesPath = 'memberships/agreedFees'

/**
 * Adds initiation fees to subscriptions from earlier versions, which charged no fee after an admin moved a
 * member to another plan, or after any plan change following a free trial.
 */
export function migrateInitiationFees({database}: World) {
  const oldFees = database.read<Record<string, Record<string, number>>>(oldFeesPath)
  const groups =
    database.read<Record<string, Record<string, Subscription>>>(`${subscriptionsPath}/byGroup`) ??
    {}
  const changes: Record<string, unknown> = oldFees ? {[oldFeesPath]: null} : {}
  for (const [groupId, subscriptions] of Object.entries(groups)) {
    for (const [userId, subscription] of Object.entries(subscriptions)) {
      if (!isLive(subscription)) continue
      const {id, initiationFees, nextPeriodPriceId: nextId, status} = subscription
      const isTrial = status === 'trialing'
      const isWaived =
        nextId && (!isTrial || readAssignedPlanId(database, groupId, userId) === nextId)
      const fees = {
        ...(isTrial && oldFees?.[id]),
        ...(isWaived && {[nextId]: 0}),
        // Fees stored by the current version take precedence: they are what the member saw last.
        ...initiationFees,
      }
      if (Object.keys(fees).length === Object.keys(initiationFees ?? {}).length) continue
      for (const path of [`byGroup/${groupId}/${userId}`, `byUser/${userId}/${id}`])
        changes[`${subscriptionsPath}/${path}/initiationFees`] = fees
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}
