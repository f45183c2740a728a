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
 * A swipe opens the drawer on top-level screens; deeper ones go back by it. A home that other stacks
 * open too names its first screen, which is top-level only there.
 */
export const useDynamicDrawerLock = (firstScreen = '') => {
  const drawer = useNavigation<DrawerNavigationProp<ParamListBase>>()
  const swipeEnabled = useNavigationState(state => {
    const place = getActiveRouteName(state)
    if (!place) return true
    // Of a stack in which nobody has gone further only the stack's name is known.
    const openScreen = rootOfStack(place) ?? place
    return openScreen === firstScreen || topLevelScreens.includes(openScreen)
  })

  useEffect(() => drawer.setOptions({swipeEnabled}), [drawer, swipeEnabled])
}
