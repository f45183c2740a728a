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
import {reopenWithoutGroups} from './reopenPersonalScreen'
import {type Home, homeLeftWith, shownHome} from './shownHome'

/** The group, else the coming events, else groups to find. */
const useDueHome = (): Home | null => {
  const hasGroups = useSelector(selectActiveUserCommunityIds).length > 0
  const isFetched = useSelector(selectUserSettingsFetched)
  const isKnownFromBefore = useSelector(selectActiveUserCreationTimestamp) > 0
  const {data, failureCount, isLoading} = useMyEventsQuery(hasGroups ? '' : 'upcoming')
  if (hasGroups) return 'group'
  if (!isFetched && !isKnownFromBefore) return null
  if (isLoading && failureCount === 0) return null
  return data?.myEvents.length ? 'events' : 'discovery'
}

/** A browser's back button may bring the search back from which somebody joined a group. */
const useHomeLeftBefore = () => {
  const {key} = useRoute()
  const navigation = useNavigation()
  const [home] = useState(() => {
    const route = navigation.getState()?.routes.find(({key: other}) => other === key)
    return homeLeftWith(route?.state?.routes[0]?.name)
  })
  return home
}

/** A person's own areas stand in the tabs of their group, and would go with the last one. */
const useOwnAreasOutlastGroups = (home: Home | null) => {
  const isSignedIn = useSelector(selectUserSettingsFetched)
  const lastHome = useRef(home)
  useLayoutEffect(() => {
    if (lastHome.current === 'group' && home !== 'group' && isSignedIn) reopenWithoutGroups()
    lastHome.current = home
  }, [home, isSignedIn])
}

function EventsHome() {
  useDynamicDrawerLock(StackRoots.MyEventsStack)
  return <MyEventsStack />
}

export function HomeScreen() {
  const due = useDueHome()
  const isInGroup = useSelector(selectActiveCommunityId) !== '' && due === 'group'
  const {params} = useRoute()
  const leftBefore = useHomeLeftBefore()
  const [last, setLast] = useState({home: leftBefore, isInGroup, params})
  const isOpenedAnew = params !== last.params
  const isGroupEntered = isInGroup && !last.isInGroup
  const home = shownHome({due, isGroupEntered, isOpenedAnew, shown: last.home})
  if (isOpenedAnew || home !== last.home || isInGroup !== last.isInGroup) {
    setLast({home, isInGroup, params})
  }

  useOwnAreasOutlastGroups(home)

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
