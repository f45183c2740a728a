import type {CommunityState} from '@/model/groups/useCommunityStateQuery'
import type {PaidMembershipSettingsRecord} from '@/model/payments/membershipRecords'
import type {TextKey} from '@/translations/textKeys'
import type {SettingsForm} from './settingsForm'

type LaunchFacts = {
  /** The membership runs already: this is a change of it. */
  isActive: boolean
  isAccountLinked: boolean
  isMessageValid: boolean
  /** At least one plan is offered to members. */
  isValid: boolean
}

/** What keeps a membership from being launched or changed, as the texts of an alert. */
export const findObstacle = ({isAccountLinked, isActive, isMessageValid, isValid}: LaunchFacts) => {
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

type ChangeOfDues = {
  communityState: CommunityState | null | undefined
  form: Pick<SettingsForm, 'exemptRoleIds' | 'freeTrialNumDays' | 'membershipType'>
  settings: PaidMembershipSettingsRecord | null
}

/** What a change of a membership that runs means for people who need not pay until now. */
export const describeNewDues = ({communityState, form, settings}: ChangeOfDues): TextKey[] => {
  const {exemptRoleIds, freeTrialNumDays, membershipType} = form
  if (!settings?.active || membershipType !== 'required') return []
  const {roleBenefits, userRoleIds = []} = communityState ?? {}
  const isSelfDue =
    roleBenefits?.paidMembershipExempt === true &&
    exemptRoleIds !== undefined &&
    !userRoleIds.some(id => exemptRoleIds.includes(id))
  const forMembers =
    freeTrialNumDays === 0 ? 'memberships:duesBegin' : 'memberships:duesBeginWithTrial'
  return [
    ...(settings.membershipType === 'supporting' ? ([forMembers] as const) : []),
    ...(isSelfDue ? (['memberships:duesForYouToo'] as const) : []),
  ]
}

/**
 * Days as somebody types them, also in the wide digits of Japanese keyboards: no trial for anything that
 * is no number above 0.
 */
export const readTrialDays = (text: string) =>
  Math.max(0, Number.parseInt(text.normalize('NFKC'), 10) || 0)
