import type {DrawerNavigationProp} from '@react-navigation/drawer'
import {type ParamListBase, useNavigation, useNavigationState} from '@react-navigation/native'
import {useEffect} from 'react'
import {getActiveRouteName} from '../../model/navigation/routeState'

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
 * A swipe opens the drawer on top-level screens; deeper ones go back by it. A home that other stacks
 * open too names its first screen, which is top-level only there.
 */
export const useDynamicDrawerLock = (firstScreen = '') => {
  const drawer = useNavigation<DrawerNavigationProp<ParamListBase>>()
  const openScreen = useNavigationState(state => getActiveRouteName(state))
  const swipeEnabled =
    !openScreen || openScreen === firstScreen || topLevelScreens.includes(openScreen)

  useEffect(() => drawer.setOptions({swipeEnabled}), [drawer, swipeEnabled])
}
