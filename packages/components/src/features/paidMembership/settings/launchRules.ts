/** How many characters a leader's message to the members has at most. */
export const longestMessage = 420

export type LaunchFacts = {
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

/** What members meet when a membership that runs begins to require dues. */
export const describeDues = (freeTrialNumDays: number) =>
  freeTrialNumDays === 0 ? 'memberships:duesBegin' : 'memberships:duesBeginWithTrial'

/** Days as somebody types them: no trial for anything that is no number above 0. */
export const readTrialDays = (text: string) => Math.max(0, Number.parseInt(text, 10) || 0)
