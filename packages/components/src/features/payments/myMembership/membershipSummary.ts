import {
  type MembershipPlanRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils} from '@/model/payments/membershipRules'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {NewPalette} from '@/ui/look/palette'
import {isOneTimeCharge} from '../paywall/paywallDecision'

type Plan = MembershipPlanRecord | null

/** The actions that are available for a membership. */
export const findPossibleActions = ({
  nextPlan,
  plan,
  subscription,
}: {
  nextPlan: Plan
  plan: Plan
  subscription: SubscriptionRecord | null
}) => {
  const {cancelAtPeriodEnd = false, paused = false, status = ''} = subscription ?? {}
  const isOneTime = isOneTimeCharge(plan)
  const isChanging = nextPlan !== null
  // A deleted plan can't be continued.
  const isDeleted = plan?.active === false
  return {
    canCancel:
      !isOneTime &&
      !paused &&
      !SharedMembershipTierUtils.IsFree(plan) &&
      (!isChanging || isDeleted) &&
      !cancelAtPeriodEnd &&
      (status === 'active' || status === 'trialing'),
    canCancelChanges: isChanging && !isDeleted,
    canChangePlan: !isOneTime,
    canRestore: !paused && cancelAtPeriodEnd && !isDeleted,
    isChanging,
    isEnding: cancelAtPeriodEnd || isChanging,
  }
}

const intervalTexts: Readonly<Record<number, TextKey>> = {
  3: 'memberships:billedEvery3Months',
  6: 'memberships:billedEvery6Months',
}

/** Describes the plan of a restored membership, if a leader assigned another one after it was canceled. */
export const describeRestoredPlan = ({
  firstIntervalAdjustment,
  name = '',
  price = {},
}: MembershipPlanRecord) => {
  const {amountInCents = 0, currency = 'usd', interval, intervalCount = 1} = price
  const fee = firstIntervalAdjustment?.amountInCents ?? 0
  const format = (amount: number) =>
    CurrencyUtils.Format(amount, TranslationEngine.language, currency)
  const initiationFee = fee > 0 ? ` + ${t('memberships:initiationFeeTitle')} ${format(fee)}` : ''
  const monthly = intervalTexts[intervalCount] ?? 'memberships:billedMonthly'
  return t('myMembership:restoredPlan', {
    plan: name,
    price: format(amountInCents) + initiationFee,
    rhythm: t(interval === 'month' ? monthly : 'memberships:billedAnnually'),
  })
}

type StatusDescription = {color: string; label: TextKey; message?: TextKey}

const otherStatusDescription: StatusDescription = {
  color: NewPalette.grey[950],
  label: 'memberships:unknown',
  message: 'myMembership:unavailable',
}
const statusDescriptions: Partial<Record<PaidMembershipStatus, StatusDescription>> = {
  [PaidMembershipStatus.ACTIVE]: {color: NewPalette.primary.base, label: 'myMembership:active'},
  [PaidMembershipStatus.CANCELED_USER]: {
    color: NewPalette.error.base,
    label: 'myMembership:canceled',
  },
  [PaidMembershipStatus.PAST_DUE]: {
    color: NewPalette.error.base,
    label: 'myMembership:pastDue',
    message: 'myMembership:pastDueMessage',
  },
}

/** Describes a status. A canceled membership always shows as canceled. */
export const describeStatus = (status: PaidMembershipStatus, isCanceled: boolean) => {
  const {color, label, message} = statusDescriptions[status] ?? otherStatusDescription
  return {
    color: isCanceled ? NewPalette.error.base : color,
    label: t(isCanceled ? 'myMembership:canceled' : label),
    message: message ? t(message) : '',
  }
}
