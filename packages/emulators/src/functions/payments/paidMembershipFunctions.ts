import {longestLeaderMessage} from '../../../../components/src/model/payments/membershipRecords.ts'
import type {PaidMembershipSettingsUpdates} from '../../../../components/src/model/payments/membershipRecords.ts'
import {mergeIntoRecord} from '../../threeWayMerge.ts'
import {isRecord} from '../../checks.ts'
import type {Database} from '../../database/Database.ts'
import {FunctionError, invalidArgument, failedPrecondition} from '../../FunctionError.ts'
import {requireNotBanned} from '../../invites/joinRules.ts'
import {notifyOfApproval} from '../../notifications/notifyOfMembers.ts'
import {buildPlanRequestRemoval, planRequestPath, readPlan} from '../../payments/memberships.ts'
import {declinePlanRequest} from '../../payments/planRequests.ts'
import {readAssignedPlanId, readPaymentSettings} from '../../payments/paymentRecords.ts'
import {joinGroup} from '../../records/groupMembers.ts'
import {findMember, readRoles} from '../../records/membership.ts'
import {readId, readIds, readText, rejectUnknownFields} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireGroup, requireLeader} from '../groups/requireGroup.ts'
import {requireRoles} from '../groups/requireRoles.ts'

/** A launch requires a visible plan and a payout account. */
function requirePlanAndAccount(database: Database, groupId: string) {
  const plans = Object.values(readPaymentSettings(database, groupId).membershipPlans ?? {})
  if (!plans.some(({active, userVisible}) => active && userVisible)) {
    throw failedPrecondition('The group has no plan that members can see')
  }
  if (!database.read(`stripe/communityToAccountMap/${groupId}`)) {
    throw failedPrecondition('The group has no account for payouts')
  }
}

const settingFields: Readonly<Record<keyof PaidMembershipSettingsUpdates, true>> = {
  active: true,
  exemptRoleIds: true,
  freeTrialNumDays: true,
  leaderMessage: true,
  membershipType: true,
}

/** Another leader has answered the request, or the user has chosen a plan since. */
const noOpenRequest = () =>
  new FunctionError('not-found', 'This user has no open request', {reason: 'request-closed'})

const readTrial = ({freeTrialNumDays: days}: Payload) =>
  typeof days === 'number' && days > 0 ? Math.trunc(days) : 0

function saveSettings(
  payload: Payload,
  {baseValues, world: {database}}: Call,
  groupId: string,
  userId: string,
) {
  const currentSettings = readPaymentSettings(database, groupId)
  const roles = readRoles(database, groupId)
  const exempt = roles.filter(({benefits}) => benefits?.paidMembershipExempt)
  const current = {...currentSettings, exemptRoleIds: exempt.map(({id}) => id)}
  const updates = mergeIntoRecord(
    isRecord(payload.updates) ? payload.updates : {},
    baseValues,
    current,
  )
  rejectUnknownFields(updates, settingFields)
  const isActive = updates.active === true
  if (isActive) requirePlanAndAccount(database, groupId)
  else if (currentSettings.active)
    throw failedPrecondition('The membership has already launched, so it can’t be saved as a draft')

  const membershipType = readText(updates, 'membershipType')
  if (membershipType !== 'required' && membershipType !== 'supporting') {
    throw new FunctionError('invalid-argument', 'There is no such type of membership')
  }
  const message = isRecord(updates.leaderMessage) ? updates.leaderMessage : {}
  const body = readText(message, 'body')
  const isNewMessage = body !== '' && body !== currentSettings.leaderMessage?.body
  if (isNewMessage && body.length > longestLeaderMessage)
    throw invalidArgument('The message is too long')
  const isLaunch = isActive && !currentSettings.active
  const exemptIds = readIds(updates, 'exemptRoleIds')
  requireRoles(roles, exemptIds)
  const exemptions: Record<string, true | null> = {}
  for (const {id, roleType} of roles) {
    const benefit = `communityRoles/${groupId}/${id}/benefits/paidMembershipExempt`
    // At launch, the admin role is exempt from fees, so that leaders keep their access.
    if (isLaunch && roleType === 'admin') exemptions[benefit] = true
    // Older app versions don't send the list.
    else if ('exemptRoleIds' in updates) exemptions[benefit] = exemptIds.includes(id) || null
  }
  const path = `stripe/subscriptions/groupSettings/${groupId}`
  database.write({
    ...exemptions,
    ...(isNewMessage && {[`${path}/leaderMessage`]: {authorId: userId, body}}),
    [`${path}/active`]: isActive,
    [`${path}/freeTrialNumDays`]: membershipType === 'required' ? readTrial(updates) : 0,
    [`${path}/membershipType`]: membershipType,
    [`${path}/status`]: isActive ? 'launched' : 'draft',
  })
  return null
}

export const paidMembershipFunctions = {
  'stripe-rejectMembershipTierRequest': (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    const userId = readId(payload, 'memberId')
    const {database} = call.world
    const isOpen = database.read(planRequestPath(groupId, userId)) !== null
    // Without an assigned plan, this is a repeated call after a lost response.
    if (!isOpen && readAssignedPlanId(database, groupId, userId)) throw noOpenRequest()
    declinePlanRequest(call.world, groupId, userId)
    return null
  },

  'stripe-setMembershipTier': (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    const {profile} = requireGroup(payload, call)
    const userId = readId(payload, 'memberId')
    const planId = readId(payload, 'membershipTierId')
    const {database} = call.world
    if (!readPlan(database, groupId, planId)?.active) {
      throw new FunctionError('not-found', 'The group has no such plan')
    }
    const isMember = findMember(database, groupId, userId) !== null
    if (!isMember) requireNotBanned(call, groupId, userId)
    if (database.read(planRequestPath(groupId, userId)) === null) {
      // A repeated call after a lost response.
      if (readAssignedPlanId(database, groupId, userId) === planId) return null
      throw noOpenRequest()
    }
    const changes = {
      ...buildPlanRequestRemoval(groupId, userId),
      [`stripe/subscriptions/membershipPlanAssignments/${groupId}/${userId}`]: planId,
    }
    // If the group approves new members, this was the approval. Otherwise the user buys the plan first.
    if (isMember || profile.newMemberApprovalPolicy !== 'manual') database.write(changes)
    else {
      joinGroup(database, groupId, userId, {changes})
      database.write({[`userSettings/${userId}/newGroupIds/${groupId}`]: true})
      notifyOfApproval(call.world, groupId, userId)
    }
    return null
  },

  'stripe-updatePaidMembershipSettings': (payload, call) => {
    const {groupId, person} = requireLeader(payload, call)
    return saveSettings(payload, call, groupId, person.userId)
  },
} satisfies Callables
