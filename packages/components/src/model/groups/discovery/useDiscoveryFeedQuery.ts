import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {DAY} from '@/model/time/durations'

/** A user who is in the signed-in user's address book. */
export type DiscoveryFeedContact = {fullName: string; profilePhotoUri: string; userId: string}

export type DiscoveryFeedGroup = {
  communityId: string
  communityName?: string
  /** The user's contacts who are members of the group. */
  contactsInGroup?: DiscoveryFeedContact[]
  description?: string
  heroImageUrl?: string
}

type DiscoveryFeed = {groups?: DiscoveryFeedGroup[]}

const DiscoveryFeedQueryKey = ['discoveryFeed'] as const

/** The groups in which the user has contacts, ranked by the back end. */
export const useDiscoveryFeedQuery = ({enabled, userId}: {enabled: boolean; userId: string}) =>
  useApiFetchQuery<DiscoveryFeed>(
    {type: 'discoveryFeed'},
    {
      enabled: enabled && userId !== '',
      gcTime: 7 * DAY,
      queryKey: DiscoveryFeedQueryKey,
      staleTime: DAY,
    },
  )

/** Call it when the feed has changed. */
export const InvalidateDiscoveryFeed = (queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: DiscoveryFeedQueryKey})
