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
import {getEndReason} from '../paywall/paywallRules'

type Plan = MembershipPlanRecord | null

/** What somebody may do with a membership now. */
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
  // Nobody goes on with a plan that the group has deleted.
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

const rhythms: Readonly<Record<number, TextKey>> = {
  3: 'memberships:billedEvery3Months',
  6: 'memberships:billedEvery6Months',
}

/** What a restored membership costs, where a leader has chosen another plan since it was canceled. */
export const describeRestoredPlan = ({
  firstIntervalAdjustment,
  name = '',
  price = {},
}: MembershipPlanRecord) => {
  const {amountInCents = 0, currency = 'usd', interval, intervalCount = 1} = price
  const fee = firstIntervalAdjustment?.amountInCents ?? 0
  const format = (amount: number) =>
    CurrencyUtils.Format(amount, TranslationEngine.language, currency)
  const once = fee > 0 ? ` + ${t('memberships:initiationFeeTitle')} ${format(fee)}` : ''
  const monthly = rhythms[intervalCount] ?? 'memberships:billedMonthly'
  return t('myMembership:restoredPlan', {
    plan: name,
    price: format(amountInCents) + once,
    rhythm: t(interval === 'month' ? monthly : 'memberships:billedAnnually'),
  })
}

type Standing = {color: string; label: TextKey; message?: TextKey}

const findUnclear = (status: PaidMembershipStatus): Standing => ({
  color: NewPalette.grey[950],
  label: 'memberships:unknown',
  message: getEndReason(status) ?? 'myMembership:unavailable',
})
const standings: Partial<Record<PaidMembershipStatus, Standing>> = {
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

/** A status in words. Who has cancelled reads so, whatever else is true. */
export const describeStatus = (status: PaidMembershipStatus, isCanceled: boolean) => {
  const {color, label, message} = standings[status] ?? findUnclear(status)
  return {
    color: isCanceled ? NewPalette.error.base : color,
    label: t(isCanceled ? 'myMembership:canceled' : label),
    message: message ? t(message) : '',
  }
}
