type GateReasons = {
  hasSettings: boolean
  isOnboardingDue: boolean
  isPrivateInfoMissing: boolean
  isWaiverDue: boolean
  showPaywall: boolean
}

/**
 * Picks the gate to show instead of a group's tabs: payment first, then the waiver, and so on.
 * Before the user's settings are loaded, cached data must not block the user. Only the onboarding
 * shows early, so that new members don't see tabs that disappear again.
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

type ActiveGate = {communityId: string; name: MemberGate}

/**
 * The gate shown instead of a group's tabs, if any. Links to screens inside the tabs must open
 * elsewhere meanwhile.
 */
export const activeGate: {current: ActiveGate | null} = {current: null}

/** Users who must pay before entering a group see its events like non-members. */
export const isBehindPaywall = (communityId: string) =>
  activeGate.current?.name === 'GroupPaywallScreen' &&
  activeGate.current.communityId === communityId
