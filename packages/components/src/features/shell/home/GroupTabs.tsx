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
import {HiddenWhenCovered} from '../stacks/HiddenWhenCovered'
import {
  EventsStack,
  GroupFeedStack,
  GroupSettingsStack,
  MembersStack,
  TopicsStack,
} from '../stacks/stacks'

const Tabs = createBottomTabNavigator()

/** Renders the other tabs shortly after the open one, so that they are ready when tapped. */
const useIsFirstTabRendered = () => {
  const [isRendered, setIsRendered] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsRendered(true), 300)
    return () => clearTimeout(timer)
  }, [])
  return isRendered
}

const isDrawerOpen = () => {
  const history = navigatorRef.getRootState()?.history ?? []
  return history.some(entry => entry instanceof Object && Reflect.get(entry, 'type') === 'drawer')
}

/** The browser's back button closes the open drawer instead of changing the tab behind it. */
const closeDrawerFirst = <Action extends NavigationAction>(
  tabs: Router<TabNavigationState<ParamListBase>, Action>,
): Partial<Router<TabNavigationState<ParamListBase>, Action>> => ({
  getStateForAction: (state, action, options) =>
    action.type === 'GO_BACK' && isDrawerOpen()
      ? null
      : tabs.getStateForAction(state, action, options),
})

/** The active group's tabs, with messages for its members. */
export function GroupTabs() {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const isFirstTabRendered = useIsFirstTabRendered()
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  return (
    <>
      {isFirstTabRendered && (
        <PhoneNumberVerificationNudge verificationAdapter={AppPhoneVerificationAdapter} />
      )}
      <CheckInMilestoneAlert />
      <Tabs.Navigator
        UNSTABLE_router={closeDrawerFirst}
        backBehavior="firstRoute"
        initialRouteName="TopicsStack"
        screenLayout={({children}) => <HiddenWhenCovered>{children}</HiddenWhenCovered>}
        screenOptions={{
          animation: ANIMATIONS_DISABLED ? 'none' : 'fade',
          headerShown: false,
          lazy: !isFirstTabRendered,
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
