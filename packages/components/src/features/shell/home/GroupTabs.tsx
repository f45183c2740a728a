import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import type {
  NavigationAction,
  ParamListBase,
  Router,
  TabNavigationState,
} from '@react-navigation/native'
import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {PhoneNumberVerificationNudge} from '@/features/auth/phoneVerification/PhoneNumberVerificationNudge'
import {CheckInMilestoneAlert} from '@/features/events/milestones/CheckInMilestoneAlert'
import {AppPhoneVerificationAdapter} from '@/model/auth/phoneVerification/AppPhoneVerificationAdapter'
import {selectActiveCommunityIsSupportCommunity} from '@/model/groups/communitiesSelectors'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {CustomBottomTabBar} from '../bars/CustomBottomTabBar'
import {HiddenWhenCovered} from '../stacks/HiddenBehindOthers'
import {
  EventsStack,
  GroupFeedStack,
  GroupSettingsStack,
  MembersStack,
  TopicsStack,
} from '../stacks/stacks'

const Tabs = createBottomTabNavigator()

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

/** The active group's tabs, with what greets its members there. */
export function GroupTabs() {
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
        screenLayout={({children}) => <HiddenWhenCovered>{children}</HiddenWhenCovered>}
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
