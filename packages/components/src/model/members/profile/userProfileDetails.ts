import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {DAY, MINUTE} from '@/model/time/durations'

/** What the back end tells the signed-in person about somebody, be it a member of a group. */
export type UserProfileDetails = {
  /** The signed-in person has blocked the member. */
  blocked?: boolean
  canSendMessage?: boolean
  /** For the group's leaders. */
  email?: string
  roleIds?: string[]
  /** By the back end's clock; nothing where a change of one's own is shown already. */
  rolesReadAt?: number
}

export const UserProfileDetailsQueryKey = (communityId: string, userId: string) =>
  ['userProfileDetails', communityId, userId] as const

/** Who met in a conversation outside of groups has no group in common: then the id is ''. */
export const useUserProfileDetailsQuery = (communityId: string, userId: string) =>
  useApiFetchQuery<UserProfileDetails>(
    {communityId, type: 'userProfileDetails', userId},
    {
      enabled: userId !== '',
      gcTime: 7 * DAY,
      queryKey: UserProfileDetailsQueryKey(communityId, userId),
      staleTime: 10 * MINUTE,
    },
  )

/** A block holds wherever the two meet. */
export const InvalidateUserProfileDetails = (queryClient: QueryClient, userId: string) =>
  void queryClient.invalidateQueries({
    predicate: ({queryKey: [name, , id]}) => name === 'userProfileDetails' && id === userId,
  })

/** A role that was given or taken shows on its holders' profiles. */
export const invalidateProfilesInGroup = (queryClient: QueryClient, communityId: string) =>
  void queryClient.invalidateQueries({queryKey: ['userProfileDetails', communityId]})
