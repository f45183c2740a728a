import {useNavigation, useRoute} from '@react-navigation/native'
import {useLayoutEffect, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {
  selectActiveUserCommunityIds,
  selectActiveUserCreationTimestamp,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {useMyEventsQuery} from '@/model/events/queries/useMyEventsQuery'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {StackRoots} from '@/model/navigation/stackRoots'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {MobileTopNav} from '../bars/MobileTopNav'
import {useDynamicDrawerLock} from '../drawer/useDynamicDrawerLock'
import {DiscoveryStack, MyEventsStack} from '../stacks/stacks'
import {BottomTabNavigator} from './BottomTabNavigator'
import {reopenPersonalScreenWithoutGroups} from './reopenPersonalScreen'
import {type Home, findHomeByFirstScreen, chooseHome} from './chooseHome'

/**
 * The active group if the user has any, else their upcoming events, else the group search; null
 * until known.
 */
const useTargetHome = (): Home | null => {
  const hasGroups = useSelector(selectActiveUserCommunityIds).length > 0
  const isFetched = useSelector(selectUserSettingsFetched)
  const hasCachedSettings = useSelector(selectActiveUserCreationTimestamp) > 0
  const {data, failureCount, isLoading} = useMyEventsQuery(hasGroups ? '' : 'upcoming')
  if (hasGroups) return 'group'
  if (!isFetched && !hasCachedSettings) return null
  if (isLoading && failureCount === 0) return null
  return data?.myEvents.length ? 'events' : 'discovery'
}

/**
 * What this Home showed before the user left it. The browser's back button may return to a group
 * search in which the user has joined a group since.
 */
const usePreviousHome = () => {
  const {key} = useRoute()
  const navigation = useNavigation()
  const [home] = useState(() => {
    const route = navigation.getState()?.routes.find(({key: other}) => other === key)
    return findHomeByFirstScreen(route?.state?.routes[0]?.name)
  })
  return home
}

/**
 * Personal screens are inside the group's tabs, which unmount when the user leaves their last
 * group.
 */
const usePreservePersonalScreen = (home: Home | null) => {
  const isSignedIn = useSelector(selectUserSettingsFetched)
  const lastHome = useRef(home)
  useLayoutEffect(() => {
    if (lastHome.current === 'group' && home !== 'group' && isSignedIn)
      reopenPersonalScreenWithoutGroups()
    lastHome.current = home
  }, [home, isSignedIn])
}

function EventsHome() {
  useDynamicDrawerLock(StackRoots.MyEventsStack)
  return <MyEventsStack />
}

export function HomeScreen() {
  const target = useTargetHome()
  const isInGroup = useSelector(selectActiveCommunityId) !== '' && target === 'group'
  const {params} = useRoute()
  const previousHome = usePreviousHome()
  const [last, setLast] = useState({home: previousHome, isInGroup, params})
  const isReopened = params !== last.params
  const isGroupEntered = isInGroup && !last.isInGroup
  const home = chooseHome({
    target,
    isGroupEntered,
    isReopened,
    current: last.home,
  })
  if (isReopened || home !== last.home || isInGroup !== last.isInGroup) {
    setLast({home, isInGroup, params})
  }

  usePreservePersonalScreen(home)

  switch (home) {
    case 'discovery':
      return <DiscoveryStack />
    case 'events':
      return <EventsHome />
    case 'group':
      return <BottomTabNavigator />
    default:
      return (
        <>
          <MobileTopNav />
          <LoadingScreen />
        </>
      )
  }
}
