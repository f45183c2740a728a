import {useQuery} from '@tanstack/react-query'
import {View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {ProfiledList} from '@/ui/lists/ProfiledList'
import type {PickedLocation} from '@/ui/location/LocationFirebase'
import {TestId} from '@/ui/testIds/TestId'
import {DiscoveryGroupCard, SkeletonGroupCards} from './DiscoveryGroupCard'
import {DiscoveryHeader} from './DiscoveryHeader'
import {DiscoveryStyles, useDiscoveryListStyle} from './DiscoveryStyles'
import {NoGroupsFound} from './NoGroupsFound'

type GroupNearby = {communityId: string}
const noGroups: GroupNearby[] = []

const useGroupsNearbyQuery = ({lat, long}: PickedLocation) => {
  const logger = useLoggingService()
  return useQuery({
    enabled: !!lat && !!long,
    // Fails while offline instead of pausing, so that the user sees an error.
    networkMode: 'always',
    queryFn: async () => {
      const {data} = await FirebaseFunctionsCallable<{results?: GroupNearby[]} | null>({
        logger,
        name: 'groupDiscovery-fetchGroupsByLocation',
        payload: {lat, long},
      })
      return (data?.results ?? noGroups).filter(({communityId}) => communityId)
    },
    queryKey: ['groupDiscovery-fetchGroupsByLocation', lat, long],
    refetchOnReconnect: true,
    retry: false,
  })
}

/** Groups near a place, nearest first. */
export function LocalDiscoveryFeed({location}: {location: PickedLocation}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {data, isError, isLoading, refetch} = useGroupsNearbyQuery(location)
  const listStyle = useDiscoveryListStyle()
  const header = <DiscoveryHeader name={location.label} textKey="groupDiscovery:groupsNearX" />

  const openGroup = (communityId: string) => {
    logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_TAPPED, {
      context: 'groupDiscovery',
      location: location.label,
      mode: 'location',
    })
    navigation.goToGroupPage(communityId)
  }

  if (!data?.length) {
    return (
      <View style={DiscoveryStyles.list}>
        {header}
        {isLoading && <SkeletonGroupCards />}
        {isError && <RetryNote onRetry={refetch} />}
        {data && (
          <NoGroupsFound
            testID={TestId.Discovery_CreateGroup}
            textKey="groupDiscovery:noGroupsNearX"
          />
        )}
      </View>
    )
  }
  return (
    <ProfiledList
      ListHeaderComponent={header}
      contentContainerStyle={listStyle}
      data={data}
      keyExtractor={({communityId}) => communityId}
      name="GroupsNearby"
      renderItem={({item: {communityId}}) => (
        <View style={DiscoveryStyles.row} testID={`group-card-${communityId}`}>
          <DiscoveryGroupCard communityId={communityId} onPress={openGroup} />
        </View>
      )}
    />
  )
}
