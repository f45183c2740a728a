import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {useDrawerStatus} from '@react-navigation/drawer'
import {
  type NavigationAction,
  type ParamListBase,
  type Router,
  type TabNavigationState,
  useIsFocused,
} from '@react-navigation/native'
import {createElement, useEffect, useEffectEvent, useLayoutEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '../../config/ZorviConfigContext'
import {useHasUnsavedForm} from '../../ui/forms/unsavedForms'
import {NewPalette} from '../../ui/look/palette'
import {
  selectActiveUserCommunityIds,
  selectActiveUserGroupSettings,
  selectLastActiveCommunityId,
  selectUserSettingsFetched,
} from '../auth/userSettingsSelectors'
import {AppPhoneVerificationAdapter} from '../auth/phoneVerification/AppPhoneVerificationAdapter'
import {PhoneNumberVerificationNudge} from '../auth/phoneVerification/PhoneNumberVerificationNudge'
import {useCommunityStateQuery} from '../data/useCommunityStateQuery'
import {useMinCodeVersion} from '../data/useMinCodeVersion'
import {
  selectActiveCommunityId,
  selectActiveCommunityIsSupportCommunity,
  selectActiveCommunityProfile,
} from '../groups/communitiesSelectors'
import {CommunityContextProvider} from '../groups/CommunityContext'
import {ActiveCommunityChanged} from '../groups/groupsActions'
import {usePrivateInfo} from '../account/privateInfo/usePrivateInfo'
import {useShouldShowWaiver} from '../content/waivers/useShouldShowWaiver'
import {CheckInMilestoneAlert} from '../events/milestones/CheckInMilestoneAlert'
import {useActiveUserPaidMembershipStatus} from '../payments/paywall/useActiveUserPaidMembershipStatus'
import {selectGroupMembershipSignUp_CommunityId} from '../payments/stripeSelectors'
import {useAppDispatch} from '../store/useAppDispatch'
import {CustomBottomTabBar} from './bars/CustomBottomTabBar'
import {AndroidDrawerBehavior} from './AndroidDrawerBehavior'
import {HiddenBehindOthers} from './HiddenBehindOthers'
import {chooseGate, type MemberGate, standingGate} from './memberGates'
import {OpenScreen} from './OpenScreen'
import {navigatorRef, RootNavigation} from '../navigation/RootNavigation'
import type {ScreenState} from '../navigation/routeState'
import {findGroupScreen, homeWithoutGroup, reopenPersonalScreen} from './reopenPersonalScreen'
import {screenOf} from './screens'
import {EventsStack, GroupFeedStack, GroupSettingsStack, MembersStack, TopicsStack} from './stacks'
import {useDynamicDrawerLock} from './useDynamicDrawerLock'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {ZorviLinks} from '../navigation/ZorviLinks'

const Tabs = createBottomTabNavigator()

/** Sees to it that a group is open, and one that the person belongs to. */
const useActiveGroup = () => {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const communityId = useSelector(selectActiveCommunityId)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const isDrawerOpen = useDrawerStatus() === 'open'
  const lastCommunityId = useSelector(selectLastActiveCommunityId)
  const shownGroup = useRef('')

  const startOver = useEffectEvent((goneGroup: string) => {
    // Whoever is choosing a group goes on with that.
    const history = isDrawerOpen ? [{status: 'open', type: 'drawer'}] : undefined
    RootNavigation.reset({history, ...homeWithoutGroup(goneGroup)})
  })

  useEffect(() => {
    const isMember = communityIds.includes(communityId)
    const lastShown = shownGroup.current
    const isGroupGone = lastShown !== '' && !communityIds.includes(lastShown)
    shownGroup.current = isMember ? communityId : ''
    if (!hasSettings) return
    if (communityId && !isMember) navigation.goToDeepLink(ZorviLinks.GroupPage(communityId))
    else if (lastCommunityId && !communityId) {
      dispatch(ActiveCommunityChanged(lastCommunityId))
      // Some tab may still show a chat or a member of the group that is gone.
      if (isGroupGone) startOver(lastShown)
    } else if (!communityId) dispatch(navigation.goToMarketplaceBrowse())
  }, [communityId, communityIds, dispatch, hasSettings, lastCommunityId, navigation])
}

/** True until the waiver is signed, which leads to the group's members. */
const useWaiverGate = () => {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const isFocused = useIsFocused()
  const profile = useSelector(selectActiveCommunityProfile)
  const isDue = useShouldShowWaiver(profile, isFocused)
  const communityId = profile.communityId ?? ''
  const [before, setBefore] = useState({communityId, isDue})

  useEffect(() => {
    const hasChanged = communityId !== before.communityId || isDue !== before.isDue
    // Whoever merely leaves has signed nothing.
    if (!isFocused || !hasChanged) return
    // oxlint-disable-next-line react/set-state-in-effect -- the move and the memory belong together
    setBefore({communityId, isDue})
    const isSigned = before.isDue && !isDue && communityId === before.communityId
    if (isSigned) dispatch(navigation.goToGroup_Members(communityId))
  }, [before, communityId, dispatch, isDue, isFocused, navigation])
  return isDue
}

const useMinimumVersionOfGroup = (communityId: string) => {
  const {data} = useCommunityStateQuery({communityId})
  const checkVersion = useMinCodeVersion()
  useEffect(() => void checkVersion(data?.minCodeVersions?.community), [checkVersion, data])
}

/**
 * A gate that comes due while somebody is typing waits until they are done, and that of the paywall
 * stays until whoever has paid there is thanked.
 */
const useGateOnceSaved = (communityId: string, gate: MemberGate | undefined) => {
  const hasUnsavedForm = useHasUnsavedForm()
  const isBuying = useSelector(selectGroupMembershipSignUp_CommunityId) === communityId
  const [shownGate, setShownGate] = useState(gate)
  const isThanked = !isBuying || shownGate !== 'GroupPaywallScreen'
  if (shownGate === gate || hasUnsavedForm || !isThanked) return shownGate
  setShownGate(gate)
  return gate
}

/** Whoever is stopped by a gate in the middle of something goes on there once they are through. */
const useWayBack = (communityId: string, gate: MemberGate | undefined) => {
  const last = useRef({communityId, gate})
  const stoppedAt = useRef<ScreenState>(undefined)
  // Before the tabs' screens are forgotten.
  useLayoutEffect(() => {
    const {communityId: lastId, gate: lastGate} = last.current
    last.current = {communityId, gate}
    // A signed waiver has a way on of its own.
    if (communityId !== lastId || gate === 'WaiverScreen') stoppedAt.current = undefined
    else if (gate && !lastGate) stoppedAt.current = findGroupScreen()
  }, [communityId, gate])
  useEffect(() => {
    if (gate || !stoppedAt.current) return
    RootNavigation.openExactly(stoppedAt.current)
    stoppedAt.current = undefined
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
  useMinimumVersionOfGroup(profile.communityId ?? '')

  const dueGate = chooseGate({
    hasSettings,
    isOnboardingDue:
      profile.communityId === communityId &&
      communityIds.includes(communityId) &&
      !!groupSettings[communityId]?.onboardingRequired,
    isPrivateInfoMissing: !usePrivateInfo().userHasCompletedPrivateInfo,
    isWaiverDue: useWaiverGate(),
    showPaywall: useActiveUserPaidMembershipStatus({communityProfile: profile}).showPaywall,
  })
  const gate = useGateOnceSaved(communityId, dueGate)
  useWayBack(communityId, gate)

  return (
    <View style={styles.home}>
      <CommunityContextProvider communityId={communityId}>
        {gate ? <Gate name={gate} /> : <GroupTabs />}
      </CommunityContextProvider>
    </View>
  )
}

/** Stands in place of the tabs, so the phone's back button opens the drawer. */
function Gate({name}: {name: MemberGate}) {
  useLayoutEffect(() => {
    standingGate.current = true
    reopenPersonalScreen()
    return () => {
      standingGate.current = false
    }
  }, [])
  return (
    <>
      <AndroidDrawerBehavior />
      <OpenScreen>{createElement(screenOf(name)())}</OpenScreen>
    </>
  )
}

/** The other tabs are drawn once the open one is there, so that they are ready when tapped. */
const useIsFirstTabDrawn = () => {
  const [isDrawn, setIsDrawn] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsDrawn(true), 300)
    return () => clearTimeout(timer)
  }, [])
  return isDrawn
}

const isDrawerOpen = () => {
  const history = navigatorRef.getRootState()?.history ?? []
  return history.some(entry => entry instanceof Object && Reflect.get(entry, 'type') === 'drawer')
}

/** A browser's back closes the open drawer instead of changing the tab behind it. */
const leaveBackToDrawer = <Action extends NavigationAction>(
  tabs: Router<TabNavigationState<ParamListBase>, Action>,
): Partial<Router<TabNavigationState<ParamListBase>, Action>> => ({
  getStateForAction: (state, action, options) =>
    action.type === 'GO_BACK' && isDrawerOpen()
      ? null
      : tabs.getStateForAction(state, action, options),
})

function GroupTabs() {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const isFirstTabDrawn = useIsFirstTabDrawn()
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  return (
    <>
      {isFirstTabDrawn && (
        <PhoneNumberVerificationNudge verificationAdapter={AppPhoneVerificationAdapter} />
      )}
      <CheckInMilestoneAlert />
      <Tabs.Navigator
        UNSTABLE_router={leaveBackToDrawer}
        backBehavior="firstRoute"
        initialRouteName="TopicsStack"
        screenLayout={({children}) => <HiddenBehindOthers>{children}</HiddenBehindOthers>}
        screenOptions={{
          animation: ANIMATIONS_DISABLED ? 'none' : 'fade',
          headerShown: false,
          lazy: !isFirstTabDrawn,
        }}
        tabBar={({navigation, state}) => (
          <CustomBottomTabBar navigation={navigation} state={state} />
        )}
      >
        <Tabs.Screen getComponent={() => TopicsStack} name="TopicsStack" />
        {!isSupportGroup && (
          <>
            <Tabs.Screen getComponent={() => EventsStack} name="EventsStack" />
            <Tabs.Screen getComponent={() => GroupFeedStack} name="GroupFeedStack" />
            <Tabs.Screen getComponent={() => MembersStack} name="MembersStack" />
            <Tabs.Screen getComponent={() => GroupSettingsStack} name="GroupSettingsStack" />
          </>
        )}
      </Tabs.Navigator>
    </>
  )
}

const styles = StyleSheet.create({
  home: {backgroundColor: NewPalette.bg, flex: 1},
})
