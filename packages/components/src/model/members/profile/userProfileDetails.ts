import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '../../data/apiQueries'
import {DAY, MINUTE} from '../../data/durations'

/** What the back end tells the signed-in person about one member of a group. */
export type UserProfileDetails = {
  /** The signed-in person has blocked the member. */
  blocked?: boolean
  canSendMessage?: boolean
  roleIds?: string[]
}

export const UserProfileDetailsQueryKey = (communityId: string, userId: string) =>
  ['userProfileDetails', communityId, userId] as const

export const useUserProfileDetailsQuery = (communityId: string, userId: string) =>
  useApiFetchQuery<UserProfileDetails>(
    {communityId, type: 'userProfileDetails', userId},
    {
      enabled: communityId !== '' && userId !== '',
      gcTime: 7 * DAY,
      queryKey: UserProfileDetailsQueryKey(communityId, userId),
      staleTime: 10 * MINUTE,
    },
  )

export const InvalidateUserProfileDetails = (
  communityId: string,
  queryClient: QueryClient,
  userId: string,
) => void queryClient.invalidateQueries({queryKey: UserProfileDetailsQueryKey(communityId, userId)})
