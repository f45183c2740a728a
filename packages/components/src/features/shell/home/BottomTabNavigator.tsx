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
import {useHasOpenWindow} from '@/ui/overlays/layers/openOverlays'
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
  isAtMembers,
  reopenEvent,
  reopenPersonalScreen,
} from './reopenPersonalScreen'
import {useActiveGroup} from './useActiveGroup'
import {useAcceptsCachedData} from './useAcceptsCachedData'

/** True until the waiver is signed, which leads to the group's members; undefined until that is known. */
const useWaiverGate = (isDeviceTrusted: boolean) => {
  const navigation = useZorviNavigation()
  const isFocused = useIsFocused()
  const profile = useSelector(selectActiveCommunityProfile)
  const isKnownToBeDue = useShouldShowWaiver(profile, isFocused, isDeviceTrusted)
  const isDue = isKnownToBeDue ?? false
  const communityId = profile.communityId ?? ''
  const [before, setBefore] = useState({communityId, isDue})

  useEffect(() => {
    const hasChanged = communityId !== before.communityId || isDue !== before.isDue
    // Whoever merely leaves has signed nothing.
    if (!isFocused || !hasChanged) return
    // oxlint-disable-next-line react/set-state-in-effect -- the move and the memory belong together
    setBefore({communityId, isDue})
    const isSigned = before.isDue && !isDue && communityId === before.communityId
    if (isSigned) navigation.goToGroup_Members(communityId)
  }, [before, communityId, isDue, isFocused, navigation])
  return isKnownToBeDue
}

/**
 * What stands before a group is known before the group is shown, or it would take the tabs' place under
 * somebody's finger. Whoever is inside stays there while the device learns more.
 */
const useIsGroupReady = (communityId: string, isKnown: boolean) => {
  const [enteredId, setEnteredId] = useState('')
  const isEntered = communityId !== '' && (isKnown || enteredId === communityId)
  if (isEntered && enteredId !== communityId) setEnteredId(communityId)
  return isEntered
}

/**
 * A gate that comes due while somebody is typing, or has a window open such as an event's registration,
 * waits until they are done, and that of the paywall stays until whoever has paid there is thanked. Who
 * asks for new answers is a member too: their own are due once they leave the group's settings.
 */
const useDeferredGate = (communityId: string, gate: MemberGate | undefined) => {
  const hasUnsavedForm = useHasUnsavedForm()
  const hasOpenWindow = useHasOpenWindow()
  const isBuying = useSelector(selectGroupMembershipSignUp_CommunityId) === communityId
  const isSettingUp = useNavigationState(state => isInsideStack(state, 'GroupAdminStack'))
  const [shown, setShown] = useState({communityId, gate})
  const isOtherGroup = communityId !== shown.communityId
  const isAsking = !shown.gate && gate === 'MissingPrivateInfoScreen' && isSettingUp
  const isInWindow = !shown.gate && !isOtherGroup && hasOpenWindow
  const isPaywallDone = !isBuying || shown.gate !== 'GroupPaywallScreen'
  if (hasUnsavedForm || isAsking || isInWindow || !isPaywallDone) return shown.gate
  if (isOtherGroup || gate !== shown.gate) setShown({communityId, gate})
  return gate
}

/**
 * Whoever is stopped by a gate in the middle of something goes on there once they are through. A new
 * member, whom joining led to the members, begins with the topics after the welcome.
 */
const useReturnAfterGate = (communityId: string, gate: MemberGate | undefined) => {
  const last = useRef({communityId, gate})
  const interruptedScreen = useRef<ScreenState>(undefined)
  const isWelcomed = useRef(false)
  // Before the tabs' screens are forgotten.
  useLayoutEffect(() => {
    const {communityId: lastId, gate: lastGate} = last.current
    last.current = {communityId, gate}
    // A signed waiver has a way on of its own.
    if (communityId !== lastId || gate === 'WaiverScreen') interruptedScreen.current = undefined
    else if (gate && !lastGate) interruptedScreen.current = findGroupScreen()
    if (communityId !== lastId) isWelcomed.current = false
    if (gate === 'NewMemberOnboardingScreen') {
      isWelcomed.current = true
      if (isAtMembers()) interruptedScreen.current = undefined
    }
  }, [communityId, gate])
  useEffect(() => {
    if (gate) return
    if (interruptedScreen.current) RootNavigation.openExactly(interruptedScreen.current)
    else if (isWelcomed.current && isAtMembers()) {
      // Above the topics may wait what somebody had open of their own when they were let in.
      clearTabs()
    }
    interruptedScreen.current = undefined
    isWelcomed.current = false
  }, [communityId, gate])
}

/** A member's home: the active group's tabs, behind whatever the group asks for first. */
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

  // Their own areas lie among the tabs, and wait for no group.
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

/** Stands in place of the tabs, so the phone's back button opens the drawer. */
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

/** Its bar leads to the other groups, and to the way out. */
function LoadingHome({communityId}: {communityId: string}) {
  // The conversations come meanwhile, and with all that gives each its place in their list.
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
