import {type QueryClient, useQuery} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {MINUTE} from '@/model/time/durations'
import type {MemberPrivateInfo} from './privateInfoRecords'

/** How long the back end may take to store saved changes, in ms. */
const refreshDelay = 1000

export const PrivateInfoQueryKey = (communityId: string, userId: string) =>
  ['communityMemberPrivateInfo', communityId, userId] as const

const readAnswers = async (path: string) =>
  (await FirebaseDatabase().ref(path).once('value')).val<MemberPrivateInfo>()

/**
 * A member's private info; null if there is none. For the user's own info this includes answers to
 * questions that are currently switched off, so that the app doesn't ask again once they are
 * switched on.
 */
export const usePrivateInfoQuery = (communityId: string, userId: string) => {
  const {E2E_TEST_MODE} = useZorviConfig()
  const isSelf = useSelector(selectActiveUserId) === userId
  const questionSettings = useSelector(
    (state: CommunitiesRootState) =>
      selectAllCommunityProfiles(state)[communityId]?.newMemberSettings,
  )
  const cacheTime = E2E_TEST_MODE ? 0 : 10 * MINUTE
  return useQuery({
    enabled: communityId !== '' && userId !== '',
    gcTime: cacheTime,
    queryFn: async () => {
      const [answers, hidden] = await Promise.all([
        readAnswers(databasePath`/communityMemberPrivateInfo/${communityId}/${userId}`),
        isSelf && readAnswers(databasePath`/communityMemberHiddenInfo/${communityId}/${userId}`),
      ])
      return hidden ? {...hidden, ...answers} : answers
    },
    // Which answers leaders can read depends on the questions that the group asks.
    queryKey: isSelf
      ? PrivateInfoQueryKey(communityId, userId)
      : [...PrivateInfoQueryKey(communityId, userId), questionSettings],
    staleTime: cacheTime,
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
