import type {Database} from '../database/Database.ts'
import {findMember} from '../records/membership.ts'
import type {FollowUp} from '../World.ts'
import {cancelPurchases} from './buyMembership.ts'
import {followEventPayments} from './eventPayments.ts'
import {followExemptions, isExempt, spareBuyer} from './exemptions.ts'
import {findNewTrialEnd, findTrialEnd} from './freeTrial.ts'
import {drawInvoices} from './invoices.ts'
import {
  closePlanRequest,
  isLive,
  ownRolesPath,
  planRequestPath,
  readSubscription,
  standingPath,
  statusOf,
  subscriptionsPath,
  writeSubscription,
} from './memberships.ts'
import {productOfGroup, readCustomer, readPaymentSettings} from './paymentRecords.ts'
import {mirrorAccount} from './payoutAccounts.ts'
import {followAssignments} from './planAssignments.ts'
import {followPlanRequest} from './planRequests.ts'
import {tellOfEnding} from './remindOfDues.ts'
import {changedAccountIds} from './provider/connect.ts'
import {changedIntents, detachPaymentMethods} from './provider/provider.ts'
import {keepSavedCard} from './savedCards.ts'
import {cancelWithLeaving, followMembershipPayments} from './settleMemberships.ts'

/** Each plan also stands by itself. Once launched, a group's page tells of them: a draft asks nobody to pay. */
function repeatPaymentSettings(database: Database, groupId: string) {
  const settings = readPaymentSettings(database, groupId)
  const plans = Object.entries(settings.membershipPlans ?? {}).map(([planId, plan]) => [
    `stripe/subscriptions/membershipPlans/${planId}`,
    plan,
  ])
  database.write(Object.fromEntries(plans))
  if (!settings.active) return
  const profile = `communityProfiles/${groupId}`
  const formerType = database.read(`${profile}/membershipType`)
  const isNewlyDue = formerType === 'supporting' && settings.membershipType === 'required'
  database.write({
    [`${profile}/freeTrialNumDays`]: settings.freeTrialNumDays,
    [`${profile}/leaderMessage`]: settings.leaderMessage,
    [`${profile}/membershipAcceptedProductIds/${productOfGroup(groupId)}`]: true,
    [`${profile}/membershipPlans`]: settings.membershipPlans,
    [`${profile}/membershipType`]: settings.membershipType,
    // Trials of those who were members before count from here: no save moves it but the one with
    // which a membership that was free begins to ask everybody to pay.
    ...((isNewlyDue || database.read(`${profile}/membershipLaunchedAt`) === null) && {
      [`${profile}/membershipLaunchedAt`]: Date.now(),
    }),
  })
  if (formerType === 'required' && settings.membershipType === 'supporting') {
    forgetDues(database, groupId)
  }
  for (const userId of Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})) {
    beginTrial(database, groupId, userId, isNewlyDue)
  }
}

/** Nobody has to pay any more to stay: those who don't may support the group like all others. */
function forgetDues(database: Database, groupId: string) {
  const path = `${subscriptionsPath}/membershipStatus/${groupId}`
  const unpaid = Object.keys(database.read<object>(path) ?? {}).filter(
    userId => !isLive(readSubscription(database, groupId, userId)),
  )
  database.write(Object.fromEntries(unpaid.map(userId => [standingPath(groupId, userId), null])))
}

/** An admin's word on one member's trial reaches the member, and a trial that already runs. */
function repeatTrialOverride(database: Database, groupId: string, userId: string) {
  const override = database.read<{freeTrialEnd?: number}>(
    `stripe/subscriptions/freeTrialOverrides/${groupId}/${userId}`,
  )
  const status = database.read<{status?: string}>(standingPath(groupId, userId))?.status
  const isInTrial = status === 'trialing' || status === 'trial_expired'
  const end = override?.freeTrialEnd ?? 0
  database.write({
    [`stripe/users/${userId}/freeTrialOverrides/${groupId}`]: override,
    ...(isInTrial &&
      end && {
        [`${standingPath(groupId, userId)}/currentPeriodEndTimestamp`]: end,
        [`${standingPath(groupId, userId)}/status`]:
          end > Date.now() ? 'trialing' : 'trial_expired',
      }),
  })
  // Whoever has chosen a plan already pays for the first time on that day, but never before the one they read.
  const subscription = readSubscription(database, groupId, userId)
  if (subscription?.status !== 'trialing' || end <= subscription.currentPeriodEndTimestamp) return
  const changed = {...subscription, currentPeriodEndTimestamp: end}
  database.write(writeSubscription(groupId, userId, changed, statusOf(changed)))
}

/**
 * Whoever joins a group that asks for a membership begins with its free trial. So does everybody who
 * doesn't pay yet when a group begins to ask, whatever they had paid for before.
 */
function beginTrial(database: Database, groupId: string, userId: string, isNewlyDue = false) {
  const {active, membershipType} = readPaymentSettings(database, groupId)
  if (!active || membershipType !== 'required') return
  if (!findMember(database, groupId, userId)) return
  const isPaying = isLive(readSubscription(database, groupId, userId))
  if (isPaying || (!isNewlyDue && database.read(standingPath(groupId, userId)) !== null)) return
  if (isExempt(database, groupId, userId)) return
  const end = Math.max(
    findTrialEnd(database, groupId, userId),
    isNewlyDue ? findNewTrialEnd(database, groupId, userId) : 0,
  )
  const now = Date.now()
  if (end <= now) return
  database.write({
    [standingPath(groupId, userId)]: {
      currentPeriodEndTimestamp: end,
      currentPeriodStartTimestamp: now,
      status: 'trialing',
      timestampLastUpdate: now,
    },
  })
}

/**
 * Whoever has left asks for no plan, and holds no role that one of them could leave. Neither a plan that
 * an admin had given them nor a purchase that was never paid leads back in.
 */
function forgetMember(database: Database, groupId: string, userId: string) {
  const hasAsked = database.read(planRequestPath(groupId, userId)) !== null
  database.write({
    ...(hasAsked && closePlanRequest(groupId, userId)),
    [ownRolesPath(groupId, userId)]: null,
    [`${subscriptionsPath}/membershipPlanAssignments/${groupId}/${userId}`]: null,
  })
  cancelPurchases(database, groupId, userId)
}

export const followPayments: FollowUp = (world, paths) => {
  const {database} = world
  const groups = new Set<string>()
  const groupsWithNewRoles = new Set<string>()
  const assigned = new Map<string, string[]>()
  const trialsOver = new Map<string, string[]>()
  for (const [area = '', branch = '', list = '', id = '', key = '', field] of paths) {
    const isMembership = area === 'stripe' && branch === 'subscriptions'
    if (isMembership && list === 'groupSettings') groups.add(id)
    if (isMembership && list === 'freeTrialOverrides' && key) repeatTrialOverride(database, id, key)
    if (isMembership && list === 'membershipPlanRequests' && key) followPlanRequest(world, id, key)
    if (isMembership && list === 'byGroup' && key) {
      spareBuyer(database, id, key)
      const isUnpaid = readSubscription(database, id, key)?.status === 'unpaid'
      if (isUnpaid) tellOfEnding(world, id, [key], 'membership')
    }
    // A trial that ends changes this field alone.
    if (isMembership && list === 'membershipStatus' && field === 'status') {
      const isOver = database.read(`${standingPath(id, key)}/status`) === 'trial_expired'
      if (isOver) trialsOver.set(id, [...(trialsOver.get(id) ?? []), key])
    }
    if (isMembership && list === 'membershipPlanAssignments' && key) {
      assigned.set(id, [...(assigned.get(id) ?? []), key])
    }
    if (area === 'communityMembers' && list && !id) {
      if (findMember(database, branch, list)) beginTrial(database, branch, list)
      else {
        forgetMember(database, branch, list)
        cancelWithLeaving(database, branch, list)
      }
    }
    if (area === 'communityRoles' || area === 'communityRoleMembers') {
      groupsWithNewRoles.add(branch)
    }
    if (area === 'stripe' && branch === 'users' && id === 'paymentMethod') {
      const {customerId, paymentMethod} = readCustomer(database, list)
      if (customerId && !paymentMethod) detachPaymentMethods(database, customerId)
    }
  }
  for (const groupId of groups) repeatPaymentSettings(database, groupId)
  for (const groupId of groupsWithNewRoles) followExemptions(world, groupId)
  for (const [groupId, userIds] of assigned) followAssignments(world, groupId, userIds)
  for (const [groupId, userIds] of trialsOver) tellOfEnding(world, groupId, userIds, 'trial')
  for (const intent of changedIntents(database, paths)) keepSavedCard(database, intent)
  for (const accountId of changedAccountIds(paths)) mirrorAccount(database, accountId)
  followMembershipPayments(world, paths)
  followEventPayments(world, paths)
  drawInvoices(world, paths)
}
