import type {BottomTabBarProps} from '@react-navigation/bottom-tabs'
import {useSelector} from 'react-redux'
import {selectActiveCommunityIsSupportCommunity} from '../../groups/communitiesSelectors'
import {MobileBottomNav} from './MobileBottomNav'
import {isTabBarVisible, tabOfStack} from '../../navigation/tabs'

type CustomBottomTabBarProps = Pick<BottomTabBarProps, 'navigation' | 'state'>

export function CustomBottomTabBar({navigation, state}: CustomBottomTabBarProps) {
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  const route = state.routes[state.index]
  return (
    <MobileBottomNav
      onSelectedPress={() =>
        // The open screen scrolls back to its top.
        navigation.emit({canPreventDefault: true, target: route.key, type: 'tabPress'})
      }
      selected={tabOfStack[route.name]}
      visible={!isSupportGroup && isTabBarVisible(route)}
    />
  )
}
