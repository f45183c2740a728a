import {useQuery} from '@tanstack/react-query'
import {databasePath} from '../../data/databasePath'
import {FirebaseDatabase} from '../../data/FirebaseDatabase'
import {builtInBadges, type CommunityBadges, withBuiltInBadges} from './communityBadges'

const HOUR = 60 * 60 * 1000

export const BadgesApi = {
  /** A group's badges by id, with those that every group has. */
  useCommunityBadges: (communityId: string) =>
    useQuery({
      enabled: communityId !== '',
      gcTime: 7 * 24 * HOUR,
      queryFn: async () => {
        const snapshot = await FirebaseDatabase()
          .ref(databasePath`/communityBadges/${communityId}`)
          .once('value')
        return withBuiltInBadges(snapshot.val<CommunityBadges>())
      },
      queryKey: ['communityBadges', communityId, builtInBadges.admin, builtInBadges.groupRep],
      staleTime: HOUR,
    }),
}
