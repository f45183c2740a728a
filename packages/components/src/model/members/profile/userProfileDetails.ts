import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {DAY, MINUTE} from '@/model/time/durations'

/** Details about another user, in a group or without one. */
export type UserProfileDetails = {
  /** Whether the signed-in user has blocked this user. */
  blocked?: boolean
  canSendMessage?: boolean
  /** Only for leaders of the group. */
  email?: string
  roleIds?: string[]
  /** Server time when the roles were loaded; undefined after a local change. */
  rolesReadAt?: number
}

export const UserProfileDetailsQueryKey = (communityId: string, userId: string) =>
  ['userProfileDetails', communityId, userId] as const

/** `communityId` is '' if the users share no group, for example in a direct chat. */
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

/** Refetches a user's details in all groups, because blocking applies everywhere. */
export const InvalidateUserProfileDetails = (queryClient: QueryClient, userId: string) =>
  void queryClient.invalidateQueries({
    predicate: ({queryKey: [name, , id]}) => name === 'userProfileDetails' && id === userId,
  })

/** Refetches the details of all members of a group, for example after role changes. */
export const invalidateProfilesInGroup = (queryClient: QueryClient, communityId: string) =>
  void queryClient.invalidateQueries({queryKey: ['userProfileDetails', communityId]})
