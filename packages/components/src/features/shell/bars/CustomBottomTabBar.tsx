/*
 * Links the tab navigator to the visual bar. The focused route decides which tab is marked, and
 * the bar stays hidden in the support group or where `isTabBarVisible` says so.
 */
import type {BottomTabBarProps} from '@react-navigation/bottom-tabs'
import {useSelector} from 'react-redux'
import {selectActiveCommunityIsSupportCommunity} from '@/model/groups/communitiesSelectors'
import {isTabBarVisible, tabOfStack} from '@/model/navigation/tabs'
import {useHasAdminStack} from '../useHasAdminStack'
import {MobileBottomNav} from './MobileBottomNav'

type CustomBottomTabBarProps = Pick<BottomTabBarProps, 'navigation' | 'state'>

export function CustomBottomTabBar({navigation, state}: CustomBottomTabBarProps) {
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  const hasAdminStack = useHasAdminStack()
  // `state.index` points to the focused route. Its key is the target of `tabPress`, so the event
  // goes to that screen alone.
  const route = state.routes[state.index]
  return (
    <MobileBottomNav
      onSelectedPress={() =>
        // `tabPress` makes the open screen scroll to its top.
        navigation.emit({canPreventDefault: true, target: route.key, type: 'tabPress'})
      }
      selected={tabOfStack[route.name]}
      visible={!isSupportGroup && isTabBarVisible(route, hasAdminStack)}
    />
  )
}
