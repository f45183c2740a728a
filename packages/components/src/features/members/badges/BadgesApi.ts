import {useQuery} from '@tanstack/react-query'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {DAY, HOUR} from '@/model/time/durations'
import {builtInBadges, type CommunityBadges, withBuiltInBadges} from './communityBadges'

export const BadgesApi = {
  /** A group's badges by id, including the built-in ones. */
  useCommunityBadges: (communityId: string) =>
    useQuery({
      enabled: communityId !== '',
      gcTime: 7 * DAY,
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
