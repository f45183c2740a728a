import type {Database} from '../database/Database.ts'
import type {FollowUp} from '../records/followUps.ts'
import {productOfGroup, readPaymentSettings} from './paymentRecords.ts'

/** Each plan also stands by itself, and a launched membership on the group's page: a draft asks nobody to pay. */
function repeatPaymentSettings(database: Database, groupId: string) {
  const settings = readPaymentSettings(database, groupId)
  const plans = Object.entries(settings.membershipPlans ?? {}).map(([planId, plan]) => [
    `stripe/subscriptions/membershipPlans/${planId}`,
    plan,
  ])
  database.write(Object.fromEntries(plans))
  if (!settings.active) return
  const profile = `communityProfiles/${groupId}`
  database.write({
    [`${profile}/freeTrialNumDays`]: settings.freeTrialNumDays,
    [`${profile}/leaderMessage`]: settings.leaderMessage,
    [`${profile}/membershipAcceptedProductIds/${productOfGroup(groupId)}`]: true,
    [`${profile}/membershipPlans`]: settings.membershipPlans,
    [`${profile}/membershipType`]: settings.membershipType,
    // Trials of those who were members before count from here: a later save must not move it.
    ...(database.read(`${profile}/membershipLaunchedAt`) === null && {
      [`${profile}/membershipLaunchedAt`]: Date.now(),
    }),
  })
}

export const followPayments: FollowUp = ({database}, paths) => {
  const groups = new Set<string>()
  for (const [area, branch, list, id, key] of paths) {
    if (area !== 'stripe' || branch !== 'subscriptions' || !id) continue
    if (list === 'groupSettings') groups.add(id)
    if (list === 'freeTrialOverrides' && key) {
      const override = database.read(`stripe/subscriptions/freeTrialOverrides/${id}/${key}`)
      database.write({[`stripe/users/${key}/freeTrialOverrides/${id}`]: override})
    }
  }
  for (const groupId of groups) repeatPaymentSettings(database, groupId)
}
