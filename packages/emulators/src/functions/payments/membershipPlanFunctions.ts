import {isDeepStrictEqual} from 'node:util'
import {longestPlanDescription} from '../../../../components/src/model/payments/membershipRecords.ts'
import type {MembershipPlanUpdates} from '../../../../components/src/model/payments/membershipRecords.ts'
import {isAdminRole} from '../../../../components/src/model/roles/roleChoice.ts'
import {mergeIntoRecord} from '../../threeWayMerge.ts'
import {isRecord} from '../../checks.ts'
import {FunctionError, invalidArgument} from '../../FunctionError.ts'
import {newKey} from '../../ids.ts'
import {
  isLastOfferedPlan,
  isPlanInUse,
  hasAgreedPrice,
  retirePlan,
  savePlan,
} from '../../payments/membershipPlans.ts'
import {readPlan} from '../../payments/memberships.ts'
import type {Plan} from '../../payments/paymentRecords.ts'
import {maximumCharge, minimumCharge, readPlatformFee} from '../../payments/platformFee.ts'
import {readRoles} from '../../records/membership.ts'
import {readId, readIds, readNumber, readText, rejectUnknownFields} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireLeader} from '../groups/requireGroup.ts'
import {requireRoles} from '../groups/requireRoles.ts'
import {createOnceOrAmend} from '../idempotency.ts'

const lastOfferError = () =>
  new FunctionError(
    'failed-precondition',
    'The group requires a membership, and has no other plan that members can see',
  )

function readAmount(fields: Payload, field: string, currency: string) {
  const amount = fields[field]
  if (typeof amount !== 'number' || !Number.isSafeInteger(amount) || amount < 0) {
    throw invalidArgument(`${field} is not a valid amount`)
  }
  if (amount > maximumCharge(currency))
    throw invalidArgument('The amount is above the maximum charge')
  return amount
}

/** These can't change after a plan was created. The app sends them with each update. */
const priceFields = {amountInCents: true, currency: true, interval: true, intervalCount: true}

type Reader = (fields: Payload, call: Call, groupId: string) => Partial<Plan>

/** Reads the fields that can change as long as a plan is active. */
const readers: Readonly<
  Record<Exclude<keyof MembershipPlanUpdates, keyof typeof priceFields>, Reader>
> = {
  description: fields => {
    const description = readText(fields, 'description')
    if (description.length > longestPlanDescription)
      throw invalidArgument('The description is too long')
    return {description}
  },
  initiationFeeInCents: (fields, {world: {database}}, groupId) => {
    const {presentmentCurrency} = readPlatformFee(database, groupId)
    const amountInCents = readAmount(fields, 'initiationFeeInCents', presentmentCurrency)
    return {firstIntervalAdjustment: {amountInCents}}
  },
  label: fields => {
    const name = readText(fields, 'label')
    if (name === '') throw invalidArgument('A plan needs a name')
    return {name}
  },
  requiresApproval: fields => ({requiresApproval: fields.requiresApproval === true}),
  roleIds: (fields, call, groupId) => {
    const roles = readRoles(call.world.database, groupId).filter(role => !isAdminRole(role))
    const chosen = readIds(fields, 'roleIds').filter(id => roles.some(role => role.id === id))
    return {roleIds: Object.fromEntries(chosen.map(id => [id, true]))}
  },
  userVisible: fields => ({userVisible: fields.userVisible === true}),
}

/** Omitted fields stay unchanged. */
function readFields(fields: Payload, call: Call, groupId: string, before?: Plan): Partial<Plan> {
  rejectUnknownFields(fields, {...readers, ...priceFields})
  // The app also sends the plan's existing roles, which may have been deleted long ago.
  const addedRoleIds = readIds(fields, 'roleIds').filter(id => !before?.roleIds?.[id])
  requireRoles(readRoles(call.world.database, groupId), addedRoleIds)
  const givenReaders = Object.entries(readers).filter(([field]) => field in fields)
  return Object.assign({}, ...givenReaders.map(([, read]) => read(fields, call, groupId)))
}

/** The price is permanent, because members subscribe to it. */
function readPrice(fields: Payload, call: Call, groupId: string, planId: string): Plan['price'] {
  const {presentmentCurrency: currency} = readPlatformFee(call.world.database, groupId)
  if (!currency || fields.currency !== currency) {
    throw new FunctionError('failed-precondition', 'The price is not in the group’s currency')
  }
  const amountInCents = readAmount(fields, 'amountInCents', currency)
  if (amountInCents < minimumCharge(currency))
    throw invalidArgument('The amount is below the minimum charge')
  const {interval} = fields
  const intervalCount = readNumber(fields, 'intervalCount')
  const isYearly = interval === 'year' && intervalCount === 1
  const isMonthly = interval === 'month' && [1, 3, 6].includes(intervalCount)
  if (!isYearly && !isMonthly) throw invalidArgument('There is no such billing interval')
  const id = `price_${planId}`
  return {amountInCents, currency, id, interval, intervalCount}
}

const planNotFound = () => new FunctionError('not-found', 'The group has no such plan')

function requirePlan(payload: Payload, call: Call, field: string) {
  const {groupId} = requireLeader(payload, call)
  const plan = readPlan(call.world.database, groupId, readId(payload, field))
  if (!plan) throw planNotFound()
  return {groupId, plan}
}

export const membershipPlanCreateTypes = {
  membershipPlan: (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    const fields = isRecord(payload.plan) ? payload.plan : {}
    const {database} = call.world
    return createOnceOrAmend(payload, call, {
      amend: (planId, {plan: baseValues}) => {
        const update = {...payload, planId, updates: fields}
        membershipPlanUpdateTypes.membershipPlan?.(update, {...call, baseValues})
        const plan = readPlan(database, groupId, planId)
        const price = readPrice(fields, call, groupId, planId)
        if (!plan || isDeepStrictEqual(plan.price, price)) return
        if (hasAgreedPrice(database, groupId, planId)) {
          throw invalidArgument('The price can’t change, because members already pay it')
        }
        savePlan(database, groupId, {...plan, price})
      },
      run: () => {
        const id = newKey()
        savePlan(database, groupId, {
          ...readFields({label: '', ...fields}, call, groupId),
          active: true,
          id,
          price: readPrice(fields, call, groupId, id),
        })
        return id
      },
    })
  },
} satisfies Callables

export const membershipPlanUpdateTypes = {
  membershipPlan: (payload, call) => {
    const {groupId, plan} = requirePlan(payload, call, 'planId')
    // Another leader has deleted the plan.
    if (!plan.active) throw planNotFound()
    const {database} = call.world
    const updates = mergeIntoRecord(
      isRecord(payload.updates) ? payload.updates : {},
      call.baseValues,
      {
        ...plan,
        ...plan.price,
        initiationFeeInCents: plan.firstIntervalAdjustment?.amountInCents,
        label: plan.name,
        roleIds: Object.keys(plan.roleIds ?? {}),
      },
    )
    const changed = {...plan, ...readFields(updates, call, groupId, plan)}
    if (!changed.userVisible && isLastOfferedPlan(database, groupId, plan)) throw lastOfferError()
    savePlan(database, groupId, changed)
    return null
  },
} satisfies Callables

export const membershipPlanFunctions = {
  'stripe-deleteMembershipTier': (payload, call) => {
    const {groupId, plan} = requirePlan(payload, call, 'tierId')
    const {database} = call.world
    if (!plan.active) return null
    if (isPlanInUse(database, groupId, plan.id)) {
      throw new FunctionError('failed-precondition', 'There are still members on this plan')
    }
    if (isLastOfferedPlan(database, groupId, plan)) throw lastOfferError()
    retirePlan(call.world, groupId, plan)
    return null
  },

  'stripe-updateMembershipTier': (payload, call) => {
    const {groupId, plan} = requirePlan(payload, call, 'tierId')
    const updates = isRecord(payload.updates) ? payload.updates : {}
    if (updates.primary !== true || !plan.active || !plan.userVisible) {
      throw invalidArgument('Only a visible plan can be the primary one')
    }
    savePlan(call.world.database, groupId, {...plan, primary: true})
    return null
  },
} satisfies Callables
