import {type QueryClient, useQuery} from '@tanstack/react-query'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {MINUTE} from '@/model/time/durations'
import type {MemberPrivateInfo} from './privateInfoRecords'

/** Milliseconds that the back end gets to store what was just saved. */
const refreshDelay = 1000

export const PrivateInfoQueryKey = (communityId: string, userId: string) =>
  ['communityMemberPrivateInfo', communityId, userId] as const

/** What a member told the group's leaders; null for nothing yet. */
export const usePrivateInfoQuery = (communityId: string, userId: string) => {
  const {E2E_TEST_MODE} = useZorviConfig()
  const time = E2E_TEST_MODE ? 0 : 10 * MINUTE
  return useQuery({
    enabled: communityId !== '' && userId !== '',
    gcTime: time,
    queryFn: async () => {
      const path = databasePath`/communityMemberPrivateInfo/${communityId}/${userId}`
      return (await FirebaseDatabase().ref(path).once('value')).val<MemberPrivateInfo>()
    },
    queryKey: PrivateInfoQueryKey(communityId, userId),
    staleTime: time,
  })
}

export const InvalidatePrivateInfoQuery = (
  client: QueryClient,
  communityId: string,
  userId: string,
) => {
  setTimeout(
    () => void client.invalidateQueries({queryKey: PrivateInfoQueryKey(communityId, userId)}),
    refreshDelay,
  )
}
