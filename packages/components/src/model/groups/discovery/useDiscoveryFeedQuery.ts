import type {QueryClient} from '@tanstack/react-query'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {DAY} from '@/model/time/durations'

/** Somebody from the person's address book. */
export type DiscoveryFeedContact = {fullName: string; profilePhotoUri: string; userId: string}

export type DiscoveryFeedGroup = {
  communityId: string
  communityName?: string
  /** The person's contacts who belong to the group. */
  contactsInGroup?: DiscoveryFeedContact[]
  description?: string
  heroImageUrl?: string
}

type DiscoveryFeed = {groups?: DiscoveryFeedGroup[]}

const DiscoveryFeedQueryKey = ['discoveryFeed'] as const

/** The groups where the person knows somebody, as the back end ranks them. */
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

/** For when the back end has come to know more of the person's contacts. */
export const InvalidateDiscoveryFeed = (queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: DiscoveryFeedQueryKey})
