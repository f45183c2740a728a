import type {Database} from '../database/Database.ts'
import {isUnpaid} from '../records/admission.ts'
import {findMember} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {cancelPurchases, cancelOutdatedPurchases} from './buyMembership.ts'
import {onEventPaymentsChanged} from './eventPayments.ts'
import {readExemptRoles} from './exemptions.ts'
import {createInvoices} from './invoices.ts'
import {onMembershipPaymentsChanged} from './membershipPayments.ts'
import {
  closePlanRequest,
  removePlanNews,
  isLive,
  markRoleRemovedByLeader,
  ownRolesPath,
  planRequestPath,
  readSubscription,
  membershipStatusPath,
  toMembershipStatus,
  subscriptionsPath,
  writeSubscription,
} from './memberships.ts'
import {productOfGroup, readCustomer, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus} from './paymentRecords.ts'
import {onPayoutAccountChanged} from './payoutAccounts.ts'
import {applyPlanAssignments} from './planAssignments.ts'
import {onPlanRequested} from './planRequests.ts'
import {changedAccountIds} from './provider/connect.ts'
import {changedIntents, detachPaymentMethods} from './provider/provider.ts'
import {storeSavedCard} from './savedCards.ts'
import {notifyToChoosePlan} from './remindOfDues.ts'
import {cancelOnLeaving, updateMemberships} from './processMemberships.ts'

/** Each plan also stands by itself. Once launched, a group's page tells of them: a draft asks nobody to pay. */
function onPaymentSettingsChanged(world: World, groupId: string) {
  const {database} = world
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
  const isBeginning = isNewlyDue || database.read(`${profile}/membershipLaunchedAt`) === null
  database.write({
    [`${profile}/freeTrialNumDays`]: settings.freeTrialNumDays,
    [`${profile}/leaderMessage`]: settings.leaderMessage,
    [`${profile}/membershipAcceptedProductIds/${productOfGroup(groupId)}`]: true,
    [`${profile}/membershipPlans`]: settings.membershipPlans,
    [`${profile}/membershipType`]: settings.membershipType,
    // Trials of those who were members before count from here: no save moves it but the one with
    // which a membership that was free begins to ask everybody to pay.
    ...(isBeginning && {[`${profile}/membershipLaunchedAt`]: Date.now()}),
  })
  // Whoever had a trial, or paid, before a group was free to stay in begins like all others.
  if (formerType && formerType !== settings.membershipType) clearUnpaidStatuses(database, groupId)
  const memberIds = Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})
  updateMemberships(world, groupId, memberIds)
  cancelOutdatedPurchases(database, groupId)
  if (!isBeginning) return
  const unpaidIds = memberIds.filter(userId => isUnpaid(database, groupId, userId))
  notifyToChoosePlan(world, groupId, unpaidIds, {what: 'freeEntry'})
}

/**
 * Where those without a plan stood counts for dues alone, or for supporting the group; and so does what they
 * were told to do about it.
 */
function clearUnpaidStatuses(database: Database, groupId: string) {
  const lists = [`${subscriptionsPath}/membershipStatus`, 'communityMembers']
  const userIds = lists.flatMap(list => Object.keys(database.read(`${list}/${groupId}`) ?? {}))
  const unpaid = [...new Set(userIds)].filter(
    userId => !isLive(readSubscription(database, groupId, userId)),
  )
  const changes = unpaid.map(userId => ({
    ...removePlanNews(database, groupId, userId),
    [membershipStatusPath(groupId, userId)]: null,
  }))
  database.write(Object.assign({}, ...changes))
}

/** An admin's word on one member's trial reaches the member, and a trial that runs or could have begun. */
function onTrialOverrideChanged(world: World, groupId: string, userId: string) {
  const {database} = world
  const override = database.read<{freeTrialEnd?: number}>(
    `${subscriptionsPath}/freeTrialOverrides/${groupId}/${userId}`,
  )
  database.write({[`stripe/users/${userId}/freeTrialOverrides/${groupId}`]: override})
  cancelOutdatedPurchases(database, groupId)
  const end = override?.freeTrialEnd ?? 0
  if (!end) return
  const held = readSubscription(database, groupId, userId)
  if (isLive(held)) {
    // Whoever has chosen a plan already pays for the first time on that day, but never before the one they read.
    if (held.status !== 'trialing' || end <= held.currentPeriodEndTimestamp) return
    const changed = {...held, currentPeriodEndTimestamp: end}
    database.write(writeSubscription(groupId, userId, changed, toMembershipStatus(changed)))
    return
  }
  const path = membershipStatusPath(groupId, userId)
  const status = database.read<MembershipStatus>(path)?.status ?? 'none'
  const isRunning = status === 'trialing' || (end > Date.now() && status !== 'paused')
  if (status !== 'none' && isRunning) {
    database.write({
      ...(end > Date.now() && removePlanNews(database, groupId, userId)),
      [`${path}/currentPeriodEndTimestamp`]: end,
      [`${path}/priceId`]: null,
      [`${path}/status`]: 'trialing',
    })
  }
  updateMemberships(world, groupId, [userId], {now: Date.now()})
}

/** Whoever comes to hold an exempt role is charged no more; whoever loses it pays again. */
function updateExemptions(world: World, groupId: string) {
  const {database} = world
  if (!readPaymentSettings(database, groupId).active) return
  const lists = ['byGroup', 'membershipStatus'].map(list => `${subscriptionsPath}/${list}`)
  const concerned = [...lists, 'memberships/exempt'].flatMap(list =>
    Object.keys(database.read<object>(`${list}/${groupId}`) ?? {}),
  )
  const exempt = readExemptRoles(database, groupId).flatMap(({userIds}) => [...userIds])
  updateMemberships(world, groupId, new Set([...concerned, ...exempt]))
}

/**
 * Whoever has left asks for no plan, and holds no role that one of them could leave. Neither a plan that
 * an admin had given them nor a purchase that was never paid leads back in.
 */
function clearFormerMember(database: Database, groupId: string, userId: string) {
  const hasAsked = database.read(planRequestPath(groupId, userId)) !== null
  database.write({
    ...(hasAsked && closePlanRequest(groupId, userId)),
    ...removePlanNews(database, groupId, userId),
    [ownRolesPath(groupId, userId)]: null,
    [`${subscriptionsPath}/membershipPlanAssignments/${groupId}/${userId}`]: null,
  })
  cancelPurchases(database, groupId, userId)
}

export const onPaymentsChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  const groups = new Set<string>()
  const groupsWithNewRoles = new Set<string>()
  const assigned = new Map<string, string[]>()
  for (const [area = '', branch = '', list = '', id = '', key = ''] of paths) {
    const isMembership = area === 'stripe' && branch === 'subscriptions'
    if (isMembership && list === 'groupSettings') groups.add(id)
    if (isMembership && list === 'freeTrialOverrides' && key) onTrialOverrideChanged(world, id, key)
    if (isMembership && list === 'membershipPlanRequests' && key) onPlanRequested(world, id, key)
    if (isMembership && list === 'byGroup' && key) {
      // Whoever buys a plan that they need not pay for has chosen to do so once, and not for every month.
      updateMemberships(world, id, [key])
    }
    if (isMembership && list === 'membershipPlanAssignments' && key) {
      assigned.set(id, [...(assigned.get(id) ?? []), key])
    }
    if (area === 'communityMembers' && list && !id) {
      if (findMember(database, branch, list)) updateMemberships(world, branch, [list])
      else {
        clearFormerMember(database, branch, list)
        cancelOnLeaving(database, branch, list)
      }
    }
    if (area === 'communityRoles' || area === 'communityRoleMembers') {
      groupsWithNewRoles.add(branch)
      if (area === 'communityRoleMembers') markRoleRemovedByLeader(database, branch, list)
    }
    if (area === 'stripe' && branch === 'users' && id === 'paymentMethod') {
      const {customerId, paymentMethod} = readCustomer(database, list)
      if (customerId && !paymentMethod) detachPaymentMethods(database, customerId)
    }
  }
  for (const groupId of groups) onPaymentSettingsChanged(world, groupId)
  for (const groupId of groupsWithNewRoles) updateExemptions(world, groupId)
  for (const [groupId, userIds] of assigned) applyPlanAssignments(world, groupId, userIds)
  for (const intent of changedIntents(database, paths)) storeSavedCard(database, intent)
  for (const accountId of changedAccountIds(paths)) onPayoutAccountChanged(world, accountId)
  onMembershipPaymentsChanged(world, paths)
  onEventPaymentsChanged(world, paths)
  createInvoices(world, paths)
}
