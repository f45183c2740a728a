type GateReasons = {
  hasSettings: boolean
  isOnboardingDue: boolean
  isPrivateInfoMissing: boolean
  isWaiverDue: boolean
  showPaywall: boolean
}

/**
 * The screen that stands before a group's tabs: who pays first signs next, and so on. What was
 * stored by an earlier run proves nothing, so nobody is stopped before the settings are here; a new
 * member, whose welcome waits for them by itself, sees no tabs that would be taken away again.
 */
export const chooseGate = (reasons: GateReasons) => {
  if (!reasons.hasSettings) {
    return reasons.isOnboardingDue ? 'NewMemberOnboardingScreen' : undefined
  }
  if (reasons.showPaywall) return 'GroupPaywallScreen'
  if (reasons.isWaiverDue) return 'WaiverScreen'
  if (reasons.isOnboardingDue) return 'NewMemberOnboardingScreen'
  return reasons.isPrivateInfoMissing ? 'MissingPrivateInfoScreen' : undefined
}

export type MemberGate = NonNullable<ReturnType<typeof chooseGate>>

type StandingGate = {communityId: string; name: MemberGate}

/** The gate that stands where a group's tabs would: what opens inside them must open elsewhere. */
export const activeGate: {current: StandingGate | null} = {current: null}

/** Who has to pay for a group first sees its events as everybody from outside does. */
export const isUnpaid = (communityId: string) =>
  activeGate.current?.name === 'GroupPaywallScreen' &&
  activeGate.current.communityId === communityId
