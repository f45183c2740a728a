import type {DrawerNavigationProp} from '@react-navigation/drawer'
import {type ParamListBase, useNavigation, useNavigationState} from '@react-navigation/native'
import {useEffect} from 'react'
import {getActiveRouteName} from '@/model/navigation/routeState'
import {rootOfStack} from '@/model/navigation/stackRoots'

const topLevelScreens = [
  'EventSummaryScreen',
  'GroupDiscoveryScreen',
  'GroupSettingsScreen',
  'Home',
  'MembersScreen',
  'ReferZorviScreen',
  'TopicsScreen',
]

/**
 * Lets a swipe open the drawer only on top-level screens; on deeper ones it goes back.
 * `firstScreen` counts as top-level too, for stacks that are only top-level when Home shows them.
 */
export const useDynamicDrawerLock = (firstScreen = '') => {
  const drawer = useNavigation<DrawerNavigationProp<ParamListBase>>()
  const swipeEnabled = useNavigationState(state => {
    const routeName = getActiveRouteName(state)
    if (!routeName) return true
    // Until a stack has a navigation state, the route name is the stack's own.
    const openScreen = rootOfStack(routeName) ?? routeName
    return openScreen === firstScreen || topLevelScreens.includes(openScreen)
  })

  useEffect(() => drawer.setOptions({swipeEnabled}), [drawer, swipeEnabled])
}
