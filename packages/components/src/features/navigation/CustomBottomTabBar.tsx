import type {BottomTabBarProps} from '@react-navigation/bottom-tabs'
import {useSelector} from 'react-redux'
import {selectActiveCommunityIsSupportCommunity} from '../groups/communitiesSelectors'
import {MobileBottomNav} from './MobileBottomNav'
import {isTabBarVisible, tabOfStack} from './tabs'

export function CustomBottomTabBar({state}: Pick<BottomTabBarProps, 'state'>) {
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  const route = state.routes[state.index]
  return (
    <MobileBottomNav
      selected={tabOfStack[route.name]}
      visible={!isSupportGroup && isTabBarVisible(route)}
    />
  )
}
