import {
  type MembershipPlanRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils} from '@/model/payments/membershipRules'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'
import {isOneTimeCharge} from '../paywall/paywallDecision'
import {findEnd} from '../paywall/paywallRules'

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

type Standing = {color: string; label: TextKey; message?: TextKey}

const findUnclear = (status: PaidMembershipStatus): Standing => ({
  color: NewPalette.grey[950],
  label: 'memberships:unknown',
  message: findEnd(status) ?? 'myMembership:unavailable',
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
