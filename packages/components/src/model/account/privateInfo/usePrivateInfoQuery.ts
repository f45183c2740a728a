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

/** Milliseconds that the back end gets to store what was just saved. */
const refreshDelay = 1000

export const PrivateInfoQueryKey = (communityId: string, userId: string) =>
  ['communityMemberPrivateInfo', communityId, userId] as const

const readAnswers = async (path: string) =>
  (await FirebaseDatabase().ref(path).once('value')).val<MemberPrivateInfo>()

/**
 * What a member told the group's leaders; null for nothing yet. Only members themselves also get their
 * answers to questions that are switched off, and aren't asked again when those are switched on.
 */
export const usePrivateInfoQuery = (communityId: string, userId: string) => {
  const {E2E_TEST_MODE} = useZorviConfig()
  const isSelf = useSelector(selectActiveUserId) === userId
  const asked = useSelector(
    (state: CommunitiesRootState) =>
      selectAllCommunityProfiles(state)[communityId]?.newMemberSettings,
  )
  const time = E2E_TEST_MODE ? 0 : 10 * MINUTE
  return useQuery({
    enabled: communityId !== '' && userId !== '',
    gcTime: time,
    queryFn: async () => {
      const [answers, hidden] = await Promise.all([
        readAnswers(databasePath`/communityMemberPrivateInfo/${communityId}/${userId}`),
        isSelf && readAnswers(databasePath`/communityMemberHiddenInfo/${communityId}/${userId}`),
      ])
      return hidden ? {...hidden, ...answers} : answers
    },
    // Leaders get other answers when the group asks other questions.
    queryKey: isSelf
      ? PrivateInfoQueryKey(communityId, userId)
      : [...PrivateInfoQueryKey(communityId, userId), asked],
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
