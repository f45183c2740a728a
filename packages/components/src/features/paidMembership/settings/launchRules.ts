import type {CommunityState} from '@/model/groups/useCommunityStateQuery'
import type {
  MembershipPlanRecord,
  PaidMembershipSettingsRecord,
} from '@/model/payments/membershipRecords'
import type {TextKey} from '@/translations/textKeys'
import type {SettingsForm} from './settingsForm'

type LaunchFacts = {
  /** The membership has already been launched. */
  isActive: boolean
  isAccountLinked: boolean
  isMessageValid: boolean
  /** At least one plan is visible to members. */
  isValid: boolean
}

/** Why the membership can't be launched or updated, as an alert's title and body; null if it can. */
export const findLaunchProblem = ({
  isAccountLinked,
  isActive,
  isMessageValid,
  isValid,
}: LaunchFacts) => {
  if (!isAccountLinked) {
    return ['memberships:bankAccountRequired', 'memberships:bankAccountRequiredBody'] as const
  }
  if (!isValid) {
    return [
      'memberships:membershipTierRequired',
      isActive ? 'memberships:youMustHaveTierToSave' : 'memberships:youMustHaveTierToLaunch',
    ] as const
  }
  return isMessageValid
    ? null
    : (['memberships:maxCharacters', 'memberships:messageError'] as const)
}

export const describeLaunch = (membershipType: string, freeTrialNumDays: number) => {
  if (membershipType === 'supporting') return 'memberships:yourMembershipWillGoLive'
  return freeTrialNumDays === 0
    ? 'memberships:launchPaidMembershipBody'
    : 'memberships:launchPaidMembershipBodyWithTrial'
}

/** Whether one of the exempt roles comes with a plan. It doesn't exempt subscribers from that plan's price. */
export const isInPlan = (
  exemptRoleIds: readonly string[],
  plans: readonly Pick<MembershipPlanRecord, 'roleIds'>[],
) => exemptRoleIds.some(id => plans.some(({roleIds}) => roleIds?.[id]))

type DuesChange = {
  communityState: CommunityState | null | undefined
  form: Pick<SettingsForm, 'exemptRoleIds' | 'freeTrialNumDays' | 'membershipType'>
  settings: PaidMembershipSettingsRecord | null
}

/** Warnings if a change to an active membership makes more people pay. */
export const describeNewDues = ({communityState, form, settings}: DuesChange): TextKey[] => {
  const {exemptRoleIds, freeTrialNumDays, membershipType} = form
  if (!settings?.active || membershipType !== 'required') return []
  const {roleBenefits, userRoleIds = []} = communityState ?? {}
  const isLeaderDue =
    roleBenefits?.paidMembershipExempt === true &&
    exemptRoleIds !== undefined &&
    !userRoleIds.some(id => exemptRoleIds.includes(id))
  const forMembers =
    freeTrialNumDays === 0 ? 'memberships:duesBegin' : 'memberships:duesBeginWithTrial'
  return [
    ...(settings.membershipType === 'supporting' ? ([forMembers] as const) : []),
    ...(isLeaderDue ? (['memberships:duesForYouToo'] as const) : []),
  ]
}

/**
 * Parses typed days, including the full-width digits of Japanese keyboards. Anything but a positive number
 * means no trial.
 */
export const readTrialDays = (text: string) =>
  Math.max(0, Number.parseInt(text.normalize('NFKC'), 10) || 0)
