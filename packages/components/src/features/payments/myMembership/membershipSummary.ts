import {NewPalette} from '../../../ui/look/palette'
import {
  type MembershipPlanRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from '../../../model/payments/membershipRecords'
import {SharedMembershipTierUtils} from '../../../model/payments/membershipRules'
import {isOneTimeCharge} from '../paywall/paywallDecision'
import {MyMembershipTexts} from './myMembershipTexts'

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

const unclear = {
  color: NewPalette.grey[950],
  label: MyMembershipTexts.unknown,
  message: MyMembershipTexts.unavailable,
}
const standings: Partial<Record<PaidMembershipStatus, typeof unclear>> = {
  [PaidMembershipStatus.ACTIVE]: {
    color: NewPalette.primary.base,
    label: MyMembershipTexts.active,
    message: '',
  },
  [PaidMembershipStatus.CANCELED_USER]: {
    color: NewPalette.error.base,
    label: MyMembershipTexts.canceled,
    message: '',
  },
  [PaidMembershipStatus.PAST_DUE]: {
    color: NewPalette.error.base,
    label: MyMembershipTexts.pastDue,
    message: MyMembershipTexts.pastDueMessage,
  },
}

/** A status in words. Who has cancelled reads so, whatever else is true. */
export const describeStatus = (status: PaidMembershipStatus, isCanceled: boolean) => {
  const standing = standings[status] ?? unclear
  return isCanceled
    ? {...standing, color: NewPalette.error.base, label: MyMembershipTexts.canceled}
    : standing
}
