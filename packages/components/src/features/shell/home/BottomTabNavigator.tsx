import {useIsFocused, useNavigationState} from '@react-navigation/native'
import {createElement, useEffect, useLayoutEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {usePrivateInfo} from '@/features/account/privateInfo/usePrivateInfo'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {useActiveUserPaidMembershipStatus} from '@/features/payments/paywall/useActiveUserPaidMembershipStatus'
import {useTopicListeners} from '@/features/topics/tab/useTopicListeners'
import {
  selectActiveUserCommunityIds,
  selectActiveUserGroupSettings,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {useShouldShowWaiver} from '@/model/content/waivers/useShouldShowWaiver'
import {
  selectActiveCommunityId,
  selectActiveCommunityProfile,
} from '@/model/groups/communitiesSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useGroupVersionCheck} from '@/model/groups/useGroupVersionCheck'
import {RootNavigation} from '@/model/navigation/RootNavigation'
import {isInsideStack, type ScreenState} from '@/model/navigation/routeState'
import {TopNavScreens} from '@/model/navigation/stackRoots'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {selectGroupMembershipSignUp_CommunityId} from '@/model/payments/stripeSelectors'
import {useHasUnsavedForm} from '@/ui/forms/unsavedForms'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {NewPalette} from '@/ui/look/palette'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {MobileTopNav} from '../bars/MobileTopNav'
import {AndroidDrawerBehavior} from '../drawer/AndroidDrawerBehavior'
import {useDynamicDrawerLock} from '../drawer/useDynamicDrawerLock'
import {chooseGate, type MemberGate, activeGate} from '../memberGates'
import {screenOf} from '../screens'
import {OpenScreen} from '../stacks/OpenScreen'
import {GroupTabs} from './GroupTabs'
import {
  findGroupScreen,
  clearTabs,
  getHomeParams,
  isAtMembers,
  reopenEvent,
  reopenPersonalScreen,
} from './reopenPersonalScreen'
import {useActiveGroup} from './useActiveGroup'
import {useAcceptsCachedData} from './useAcceptsCachedData'

/**
 * Whether the user must sign the group's waiver; undefined until known. Opens the group's members
 * once it is signed.
 */
const useWaiverGate = (acceptsCachedData: boolean) => {
  const navigation = useZorviNavigation()
  const isFocused = useIsFocused()
  const profile = useSelector(selectActiveCommunityProfile)
  const isKnownDue = useShouldShowWaiver(profile, isFocused, acceptsCachedData)
  const isDue = isKnownDue ?? false
  const communityId = profile.communityId ?? ''
  const [before, setBefore] = useState({communityId, isDue})

  useEffect(() => {
    const hasChanged = communityId !== before.communityId || isDue !== before.isDue
    // Leaving the screen doesn't count as signing.
    if (!isFocused || !hasChanged) return
    // oxlint-disable-next-line react/set-state-in-effect -- navigates and stores the state together
    setBefore({communityId, isDue})
    const isSigned = before.isDue && !isDue && communityId === before.communityId
    if (isSigned) navigation.goToGroup_Members(communityId)
  }, [before, communityId, isDue, isFocused, navigation])
  return isKnownDue
}

/**
 * Shows a group only once its gates are known: a gate that appears later would replace the tabs
 * while the user taps them. Once shown, the group stays visible while more data loads.
 */
const useIsGroupReady = (communityId: string, isKnown: boolean) => {
  const [readyId, setReadyId] = useState('')
  const isReady = communityId !== '' && (isKnown || readyId === communityId)
  if (isReady && readyId !== communityId) setReadyId(communityId)
  return isReady
}

/**
 * Delays a new gate while the user has unsaved input or an open overlay, such as an event's
 * registration. The paywall stays until its confirmation is closed. Leaders who add questions for
 * their members must answer them only after leaving the settings.
 */
const useDeferredGate = (communityId: string, gate: MemberGate | undefined) => {
  const hasUnsavedForm = useHasUnsavedForm()
  const hasOpenOverlay = useHasOpenOverlay()
  const isBuying = useSelector(selectGroupMembershipSignUp_CommunityId) === communityId
  const isSettingUp = useNavigationState(state => isInsideStack(state, 'GroupAdminStack'))
  const [shown, setShown] = useState({communityId, gate})
  const isOtherGroup = communityId !== shown.communityId
  const isEditingQuestions = !shown.gate && gate === 'MissingPrivateInfoScreen' && isSettingUp
  const isInModal = !shown.gate && !isOtherGroup && hasOpenOverlay
  const isPaywallDone = !isBuying || shown.gate !== 'GroupPaywallScreen'
  if (hasUnsavedForm || isEditingQuestions || isInModal || !isPaywallDone) return shown.gate
  if (isOtherGroup || gate !== shown.gate) setShown({communityId, gate})
  return gate
}

/**
 * After a gate, returns the user to the screen that it interrupted. A new member, for whom joining
 * opened the members tab, starts at the topics after the onboarding.
 */
const useReturnAfterGate = (communityId: string, gate: MemberGate | undefined) => {
  const last = useRef({communityId, gate})
  const interruptedScreen = useRef<ScreenState>(undefined)
  const paramsBefore = useRef<object>(undefined)
  const wasOnboarded = useRef(false)
  // A layout effect, because React Navigation soon discards the state of the unmounted tabs.
  useLayoutEffect(() => {
    const {communityId: lastId, gate: lastGate} = last.current
    last.current = {communityId, gate}
    // After the waiver, `useWaiverGate` opens the members instead.
    if (communityId !== lastId || gate === 'WaiverScreen') interruptedScreen.current = undefined
    else if (gate && !lastGate) {
      interruptedScreen.current = findGroupScreen()
      paramsBefore.current = interruptedScreen.current && getHomeParams()
    }
    if (communityId !== lastId) wasOnboarded.current = false
    if (gate === 'NewMemberOnboardingScreen') {
      wasOnboarded.current = true
      if (isAtMembers()) interruptedScreen.current = undefined
    }
  }, [communityId, gate])
  useEffect(() => {
    if (gate) return
    if (interruptedScreen.current) {
      // The tabs open the screen of a link that was pressed meanwhile, such as a notification's.
      const hasOpenedLink = getHomeParams() !== paramsBefore.current
      if (!hasOpenedLink) RootNavigation.openExactly(interruptedScreen.current)
    } else if (wasOnboarded.current && isAtMembers()) {
      // Not `openTab`, because the topics tab may still have a personal screen on top.
      clearTabs()
    }
    interruptedScreen.current = undefined
    wasOnboarded.current = false
  }, [communityId, gate])
}

/** Home for members: the active group's tabs, or the gate that the user must pass first. */
export function BottomTabNavigator() {
  useDynamicDrawerLock()
  useActiveGroup()
  const communityId = useSelector(selectActiveCommunityId)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const groupSettings = useSelector(selectActiveUserGroupSettings)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const profile = useSelector(selectActiveCommunityProfile)
  const {data: groupState} = useCommunityStateQuery({communityId: profile.communityId ?? ''})
  useGroupVersionCheck('community', groupState)

  const acceptsCachedData = useAcceptsCachedData(communityId)
  const isWaiverDue = useWaiverGate(acceptsCachedData)
  const membership = useActiveUserPaidMembershipStatus({communityProfile: profile})
  const privateInfo = usePrivateInfo()
  const isPriceKnown = membership.isKnown || !CommunityProfileUtils.HasRequiredMembership(profile)
  const isEntered = useIsGroupReady(
    communityId,
    profile.communityId === communityId &&
      isWaiverDue !== undefined &&
      (acceptsCachedData || (hasSettings && isPriceKnown && !privateInfo.isLoading)),
  )

  // Personal screens are inside the tabs, and must not wait for the group to load.
  const isInPersonalArea = useNavigationState(state =>
    TopNavScreens.some(area => isInsideStack(state, area)),
  )

  const dueGate = chooseGate({
    hasSettings,
    isOnboardingDue:
      profile.communityId === communityId &&
      communityIds.includes(communityId) &&
      !!groupSettings[communityId]?.onboardingRequired,
    isPrivateInfoMissing: !privateInfo.userHasCompletedPrivateInfo,
    isWaiverDue: isWaiverDue ?? false,
    showPaywall: membership.showPaywall,
  })
  const gate = useDeferredGate(communityId, isEntered ? dueGate : undefined)
  useReturnAfterGate(communityId, gate)

  return (
    <View style={styles.home}>
      <CommunityContextProvider communityId={communityId}>
        {gate && <Gate communityId={communityId} name={gate} />}
        {!gate &&
          (isEntered || isInPersonalArea ? (
            <GroupTabs />
          ) : (
            <LoadingHome communityId={communityId} />
          ))}
      </CommunityContextProvider>
    </View>
  )
}

/** Replaces the tabs, so it has to handle Android's back button, which opens the drawer. */
function Gate({communityId, name}: {communityId: string; name: MemberGate}) {
  useLayoutEffect(() => {
    activeGate.current = {communityId, name}
    return () => {
      activeGate.current = null
    }
  }, [communityId, name])
  useLayoutEffect(reopenPersonalScreen, [])
  useLayoutEffect(
    () => (name === 'GroupPaywallScreen' ? reopenEvent(communityId) : undefined),
    [communityId, name],
  )
  return (
    <>
      <AndroidDrawerBehavior />
      <OpenScreen>{createElement(screenOf(name)())}</OpenScreen>
    </>
  )
}

/** Has a top bar, so that the user can open another group or sign out. */
function LoadingHome({communityId}: {communityId: string}) {
  // Loads the topics meanwhile, with the data needed to sort them.
  useTopicListeners(communityId, false)
  return (
    <>
      <AndroidDrawerBehavior />
      <MobileTopNav />
      <LoadingScreen />
    </>
  )
}

const styles = StyleSheet.create({
  home: {backgroundColor: NewPalette.bg, flex: 1},
})
