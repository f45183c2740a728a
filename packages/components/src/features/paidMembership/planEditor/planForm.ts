import type {MembershipPlanRecord, MembershipPlanUpdates} from '@/model/payments/membershipRecords'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {TextKey} from '@/translations/textKeys'

type IntervalChoice = {
  exampleKey: TextKey
  interval: 'month' | 'year'
  intervalCount: number
  labelKey: TextKey
}

/** The billing intervals, in display order. */
export const billingIntervals = {
  month: {
    exampleKey: 'memberships:chargedEveryMonth',
    interval: 'month',
    intervalCount: 1,
    labelKey: 'memberships:billedMonthly',
  },
  quarter: {
    exampleKey: 'memberships:chargedEvery3Months',
    interval: 'month',
    intervalCount: 3,
    labelKey: 'memberships:billedEvery3Months',
  },
  sixMonths: {
    exampleKey: 'memberships:chargedEvery6Months',
    interval: 'month',
    intervalCount: 6,
    labelKey: 'memberships:billedEvery6Months',
  },
  year: {
    exampleKey: 'memberships:chargedEachYear',
    interval: 'year',
    intervalCount: 1,
    labelKey: 'memberships:billedAnnually',
  },
} as const satisfies Record<string, IntervalChoice>

export type BillingInterval = keyof typeof billingIntervals

const resolveInterval = ({
  interval = 'month',
  intervalCount = 1,
}: NonNullable<MembershipPlanRecord['price']>): BillingInterval => {
  if (interval === 'year') return 'year'
  if (intervalCount === 6) return 'sixMonths'
  return intervalCount === 3 ? 'quarter' : 'month'
}

/** Prices are in the currency's basic unit, such as dollars. */
export type PlanForm = {
  billingInterval: BillingInterval
  description: string
  hasInitiationFee: boolean
  initiationFee: number
  name: string
  price: number
  requiresApproval: boolean
  roleIds: string[]
  userVisible: boolean
}

export const newPlan: PlanForm = {
  billingInterval: 'month',
  description: '',
  hasInitiationFee: false,
  initiationFee: 0,
  name: '',
  price: 0,
  requiresApproval: false,
  roleIds: [],
  userVisible: true,
}

export const toPlanForm = (plan: MembershipPlanRecord): PlanForm => {
  const {amountInCents: price = 0, currency = ''} = plan.price ?? {}
  const {amountInCents: fee = 0} = plan.firstIntervalAdjustment ?? {}
  return {
    billingInterval: resolveInterval(plan.price ?? {}),
    description: plan.description ?? '',
    hasInitiationFee: fee > 0,
    initiationFee: CurrencyUtils.ConvertToBasicUnit(fee, currency),
    name: plan.name ?? '',
    price: CurrencyUtils.ConvertToBasicUnit(price, currency),
    requiresApproval: plan.requiresApproval ?? false,
    roleIds: Object.keys(plan.roleIds ?? {}),
    userVisible: plan.userVisible ?? false,
  }
}

export const toPlanUpdates = (form: PlanForm, currency: string): MembershipPlanUpdates => {
  const {interval, intervalCount} = billingIntervals[form.billingInterval]
  const toCents = (price: number) =>
    Math.round(CurrencyUtils.ConvertToSmallestUnit(price, currency))
  return {
    amountInCents: toCents(form.price),
    currency,
    description: form.description,
    initiationFeeInCents: form.hasInitiationFee ? toCents(form.initiationFee) : 0,
    interval,
    intervalCount,
    label: form.name,
    requiresApproval: form.requiresApproval,
    roleIds: form.roleIds,
    userVisible: form.userVisible,
  }
}

/** The record for the plan's preview. */
export const toPreview = ({
  amountInCents,
  currency,
  initiationFeeInCents,
  interval,
  intervalCount,
  label,
  ...fields
}: MembershipPlanUpdates): MembershipPlanRecord => ({
  description: fields.description,
  firstIntervalAdjustment: {amountInCents: initiationFeeInCents},
  name: label,
  price: {amountInCents, currency, interval, intervalCount},
  requiresApproval: fields.requiresApproval,
  userVisible: fields.userVisible,
})

export type PriceError = {
  key: 'memberships:membershipPriceErrorTooHigh' | 'memberships:membershipPriceErrorTooLow'
  /** in the smallest unit */
  limit: number
}

/** Validates an amount in the currency's smallest unit. Returns null if it can be charged. */
export const resolvePriceError = ({
  amountInCents,
  currency,
  enforceMinimum = true,
}: {
  amountInCents: number
  currency: string
  enforceMinimum?: boolean
}): PriceError | null => {
  const minimum = CurrencyUtils.MinimumChargeInCents(currency)
  const maximum = CurrencyUtils.MaxChargeInCents(currency)
  if (amountInCents < 0 || (enforceMinimum && amountInCents < minimum)) {
    return {key: 'memberships:membershipPriceErrorTooLow', limit: minimum}
  }
  return amountInCents > maximum
    ? {key: 'memberships:membershipPriceErrorTooHigh', limit: maximum}
    : null
}
