import type {QueryClient} from '@tanstack/react-query'
import {InvalidateDiscoveryFeed} from '@/model/groups/discovery/useDiscoveryFeedQuery'

/**
 * Reloads everything that lists the user's contacts. Call it after they were uploaded, or one was blocked.
 * Resolves once the new discovery feed is loaded.
 */
export const invalidateContacts = (queryClient: QueryClient) => {
  void queryClient.invalidateQueries({queryKey: ['inviteRecommendations']})
  void queryClient.invalidateQueries({queryKey: ['myContactsByGroup']})
  void queryClient.invalidateQueries({queryKey: ['myContactsByName']})
  return InvalidateDiscoveryFeed(queryClient)
}
