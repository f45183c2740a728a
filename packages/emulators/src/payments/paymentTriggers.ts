import type {Database} from '../database/Database.ts'
import {isUnpaid} from '../records/admission.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {cancelOutdatedPurchases, cancelPurchases} from './buyMembership.ts'
import {recordRefund} from './charges.ts'
import {onEventPaymentsChanged} from './eventPayments.ts'
import {exemptPath, readExemptRoles} from './exemptions.ts'
import {createInvoices} from './invoices.ts'
import {onMembershipPaymentsChanged} from './membershipPayments.ts'
import {
  buildPlanRequestRemoval,
  isLive,
  markRoleRemovedByLeader,
  membershipStatusPath,
  ownRolesPath,
  planRequestPath,
  readSubscription,
  buildPlanNoticeRemoval,
  subscriptionsPath,
  toMembershipStatus,
  buildSubscriptionChanges,
} from './memberships.ts'
import {productOfGroup, readCustomer, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus} from './paymentRecords.ts'
import {onPayoutAccountChanged} from './payoutAccounts.ts'
import {applyPlanAssignments} from './planAssignments.ts'
import {onPlanRequestChanged} from './planRequests.ts'
import {changedAccountIds} from './provider/connect.ts'
import {changedIntents, detachPaymentMethods} from './provider/provider.ts'
import {storeSavedCard} from './savedCards.ts'
import {notifyEachToChoosePlan, notifyToChoosePlan} from './remindOfDues.ts'
import {cancelOnLeaving, updateMemberships} from './processMemberships.ts'

/**
 * Copies each plan to a record of its own. After the launch, also publishes the settings in the group's
 * profile and updates all memberships.
 */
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
  const becomesRequired = formerType === 'supporting' && settings.membershipType === 'required'
  const startsTrials = becomesRequired || database.read(`${profile}/membershipLaunchedAt`) === null
  database.write({
    [`${profile}/freeTrialNumDays`]: settings.freeTrialNumDays,
    [`${profile}/leaderMessage`]: settings.leaderMessage,
    [`${profile}/membershipAcceptedProductIds/${productOfGroup(groupId)}`]: true,
    [`${profile}/membershipPlans`]: settings.membershipPlans,
    [`${profile}/membershipType`]: settings.membershipType,
    // Existing members' free trials start now: at the launch, and when a voluntary membership becomes
    // required.
    ...(startsTrials && {[`${profile}/membershipLaunchedAt`]: Date.now()}),
  })
  // After a change between voluntary and required, members without a plan start over.
  if (formerType && formerType !== settings.membershipType) clearUnpaidStatuses(database, groupId)
  const memberIds = Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})
  const hasStatus = (userId: string) =>
    database.read(membershipStatusPath(groupId, userId)) !== null
  // Exempt members have no status either. They are notified when their exemption ends.
  const unpaidIds = memberIds.filter(
    userId => !hasStatus(userId) && database.read(exemptPath(groupId, userId)) === null,
  )
  updateMemberships(world, groupId, memberIds)
  cancelOutdatedPurchases(database, groupId)
  // A free trial that a leader adds after the launch starts for members who haven't chosen a plan yet.
  notifyOfFreeEntryEnd(world, groupId, startsTrials ? memberIds : unpaidIds.filter(hasStatus))
  // The launch of a voluntary membership notifies only users who were assigned a plan before it.
  if (startsTrials && settings.membershipType === 'supporting') {
    const assignments = `${subscriptionsPath}/membershipPlanAssignments/${groupId}`
    applyPlanAssignments(world, groupId, Object.keys(database.read<object>(assignments) ?? {}))
  }
}

/** Whether the user has a plan that won't be renewed. */
const isCanceled = (database: Database, groupId: string, userId: string) =>
  database.read(`${membershipStatusPath(groupId, userId)}/status`) === 'canceled_user'

/** Notifies members that the group now requires a paid membership, or will after their free trial. */
function notifyOfFreeEntryEnd(world: World, groupId: string, memberIds: readonly string[]) {
  const {database} = world
  const unpaidIds = memberIds.filter(
    userId =>
      isUnpaid(database, groupId, userId) ||
      // Supporters who canceled while the membership was voluntary lose access when their plan ends.
      isCanceled(database, groupId, userId),
  )
  notifyToChoosePlan(world, groupId, unpaidIds, {type: 'freeEntry'})
  const startedTrials = memberIds.flatMap(userId => {
    const {
      currentPeriodEndTimestamp: trialEnd,
      priceId,
      status,
    } = database.read<MembershipStatus>(membershipStatusPath(groupId, userId)) ?? {}
    // Users who have already chosen a plan know when it is charged.
    if (!trialEnd || priceId || status !== 'trialing') return []
    const zone = zoneOfReader(database, userId) ?? zoneOfGroup(database, groupId)
    return [{duesReason: {trialEnd, type: 'freeEntryBeforeTrial', zone} as const, userId}]
  })
  notifyEachToChoosePlan(world, groupId, startedTrials)
}

/**
 * Deletes the membership status of users without a plan, and the notices that asked users without a plan, or
 * with a canceled one, to choose one.
 */
function clearUnpaidStatuses(database: Database, groupId: string) {
  const lists = [`${subscriptionsPath}/membershipStatus`, 'communityMembers']
  const userIds = lists.flatMap(list => Object.keys(database.read(`${list}/${groupId}`) ?? {}))
  const changes = [...new Set(userIds)].map(userId => {
    const hasPlan = isLive(readSubscription(database, groupId, userId))
    const isRenewed = hasPlan && !isCanceled(database, groupId, userId)
    return {
      ...(!isRenewed && buildPlanNoticeRemoval(database, groupId, userId)),
      ...(!hasPlan && {[membershipStatusPath(groupId, userId)]: null}),
    }
  })
  database.write(Object.assign({}, ...changes))
}

/**
 * Applies an admin's change to a member's trial: copies it to the user's record, and moves the end of the
 * trial.
 */
function onTrialOverrideChanged(world: World, groupId: string, userId: string) {
  const {database} = world
  const override = database.read<{freeTrialEnd?: number}>(
    `${subscriptionsPath}/freeTrialOverrides/${groupId}/${userId}`,
  )
  database.write({[`stripe/users/${userId}/freeTrialOverrides/${groupId}`]: override})
  cancelOutdatedPurchases(database, groupId)
  const end = override?.freeTrialEnd ?? 0
  if (!end) return
  const current = readSubscription(database, groupId, userId)
  if (isLive(current)) {
    // A plan chosen during the trial is charged at the new end, but never earlier than the user was told.
    if (current.status !== 'trialing' || end <= current.currentPeriodEndTimestamp) return
    const changed = {...current, currentPeriodEndTimestamp: end}
    database.write(buildSubscriptionChanges(groupId, userId, changed, toMembershipStatus(changed)))
    return
  }
  const path = membershipStatusPath(groupId, userId)
  const status = database.read<MembershipStatus>(path)?.status ?? 'none'
  const isRunning = status === 'trialing' || (end > Date.now() && status !== 'paused')
  if (status !== 'none' && isRunning) {
    database.write({
      ...(end > Date.now() && buildPlanNoticeRemoval(database, groupId, userId)),
      [`${path}/currentPeriodEndTimestamp`]: end,
      [`${path}/priceId`]: null,
      [`${path}/status`]: 'trialing',
    })
  }
  updateMemberships(world, groupId, [userId], {now: Date.now()})
}

/** Pauses the memberships of users who got an exempt role, and resumes those of users who lost theirs. */
function updateExemptions(world: World, groupId: string) {
  const {database} = world
  if (!readPaymentSettings(database, groupId).active) return
  const lists = ['byGroup', 'membershipStatus'].map(list => `${subscriptionsPath}/${list}`)
  const affected = [...lists, 'memberships/exempt'].flatMap(list =>
    Object.keys(database.read<object>(`${list}/${groupId}`) ?? {}),
  )
  const exempt = readExemptRoles(database, groupId).flatMap(({userIds}) => [...userIds])
  updateMemberships(world, groupId, new Set([...affected, ...exempt]))
}

/**
 * Clears the plan data of a user who left the group, so that neither an assigned plan nor an unpaid purchase
 * lets them back in.
 */
function clearFormerMember(database: Database, groupId: string, userId: string) {
  const hasAsked = database.read(planRequestPath(groupId, userId)) !== null
  database.write({
    ...(hasAsked && buildPlanRequestRemoval(groupId, userId)),
    ...buildPlanNoticeRemoval(database, groupId, userId),
    [ownRolesPath(groupId, userId)]: null,
    [`${subscriptionsPath}/membershipPlanAssignments/${groupId}/${userId}`]: null,
  })
  cancelPurchases(database, groupId, userId)
}

export const onPaymentsChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  const groups = new Set<string>()
  const groupsWithNewRoles = new Set<string>()
  const assignedUserIds = new Map<string, string[]>()
  const checkedRoles = new Set<string>()
  for (const [area = '', branch = '', list = '', id = '', key = ''] of paths) {
    const isMembership = area === 'stripe' && branch === 'subscriptions'
    if (isMembership && list === 'groupSettings') groups.add(id)
    if (isMembership && list === 'freeTrialOverrides' && key) onTrialOverrideChanged(world, id, key)
    if (isMembership && list === 'membershipPlanRequests' && key)
      onPlanRequestChanged(world, id, key)
    if (isMembership && list === 'byGroup' && key) {
      // Pauses a new subscription immediately if the user has an exempt role.
      updateMemberships(world, id, [key])
    }
    if (isMembership && list === 'membershipPlanAssignments' && key) {
      assignedUserIds.set(id, [...(assignedUserIds.get(id) ?? []), key])
    }
    // Here `branch` is the group's id and `list` the user's.
    if (area === 'communityMembers' && list && !id) {
      if (findMember(database, branch, list)) updateMemberships(world, branch, [list])
      else {
        clearFormerMember(database, branch, list)
        cancelOnLeaving(database, branch, list)
      }
    }
    if (area === 'communityRoles' || area === 'communityRoleMembers') {
      groupsWithNewRoles.add(branch)
      const role = `${branch}/${list}`
      if (area === 'communityRoleMembers' && !checkedRoles.has(role)) {
        // Once per role, because it reads all subscriptions.
        checkedRoles.add(role)
        markRoleRemovedByLeader(database, branch, list)
      }
    }
    if (area === 'stripe' && branch === 'users' && id === 'paymentMethod') {
      const {customerId, paymentMethod} = readCustomer(database, list)
      if (customerId && !paymentMethod) detachPaymentMethods(database, customerId)
    }
  }
  for (const groupId of groups) onPaymentSettingsChanged(world, groupId)
  for (const groupId of groupsWithNewRoles) updateExemptions(world, groupId)
  for (const [groupId, userIds] of assignedUserIds) applyPlanAssignments(world, groupId, userIds)
  for (const accountId of changedAccountIds(paths)) onPayoutAccountChanged(world, accountId)
  onMembershipPaymentsChanged(world, paths)
  // Afterwards, because a payment that is refunded doesn't change the saved card.
  for (const intent of changedIntents(database, paths)) {
    storeSavedCard(world, intent)
    recordRefund(database, intent)
  }
  onEventPaymentsChanged(world, paths)
  createInvoices(world, paths)
}
