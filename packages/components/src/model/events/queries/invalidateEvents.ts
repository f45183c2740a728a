import type {QueryClient} from '@tanstack/react-query'
import {CommunityEventsQueryKey} from './useCommunityEventsQuery'
import {EventQueryKey} from './useEventQuery'
import {EventRegistrationTypesQueryKey} from './useEventRegistrationTypesQuery'

const invalidate = (queryClient: QueryClient, queryKey: readonly string[]) =>
  void queryClient.invalidateQueries({queryKey})

/** Refetches a group's events. */
export const InvalidateCommunityEventsQuery = (queryClient: QueryClient, communityId: string) => {
  if (communityId) invalidate(queryClient, CommunityEventsQueryKey(communityId))
}

/** Also refetches the user's own events. */
export const InvalidateEventLists = (queryClient: QueryClient, communityId = '') => {
  invalidate(queryClient, ['myEvents'])
  InvalidateCommunityEventsQuery(queryClient, communityId)
}

export const InvalidateEventQueries = (queryClient: QueryClient, eventId: string) => {
  invalidate(queryClient, EventQueryKey(eventId))
  invalidate(queryClient, EventRegistrationTypesQueryKey(eventId))
}
