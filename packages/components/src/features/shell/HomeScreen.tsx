import {useRoute} from '@react-navigation/native'
import {useState} from 'react'
import {useSelector} from 'react-redux'
import {LoadingScreen} from '../../ui/layout/LoadingScreen'
import {
  selectActiveUserCommunityIds,
  selectActiveUserCreationTimestamp,
  selectUserSettingsFetched,
} from '../auth/userSettingsSelectors'
import {useMyEventsQuery} from '../events/queries/useMyEventsQuery'
import {selectActiveCommunityId} from '../groups/communitiesSelectors'
import {MobileTopNav} from './bars/MobileTopNav'
import {BottomTabNavigator} from './BottomTabNavigator'
import {type Home, shownHome} from './shownHome'
import {DiscoveryStack, MyEventsStack} from './stacks'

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

export function HomeScreen() {
  const due = useDueHome()
  const hasActiveGroup = useSelector(selectActiveCommunityId) !== ''
  const {params} = useRoute()
  const [last, setLast] = useState<{home: Home | null; params?: object}>({home: null, params})
  const isOpenedAnew = params !== last.params
  const home = shownHome({due, hasActiveGroup, isOpenedAnew, shown: last.home})
  if (isOpenedAnew || home !== last.home) setLast({home, params})

  switch (home) {
    case 'discovery':
      return <DiscoveryStack />
    case 'events':
      return <MyEventsStack />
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
