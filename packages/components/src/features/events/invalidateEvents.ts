import type {QueryClient} from '@tanstack/react-query'

const invalidate = (queryClient: QueryClient, ...queryKey: string[]) =>
  void queryClient.invalidateQueries({queryKey})

/** The events of one group are to be asked for again. */
export const InvalidateCommunityEventsQuery = (queryClient: QueryClient, communityId: string) => {
  if (communityId) invalidate(queryClient, 'communityEvents', communityId)
}

/** As are the person's own events, in every group. */
export const InvalidateEventLists = (queryClient: QueryClient, communityId = '') => {
  invalidate(queryClient, 'myEvents')
  InvalidateCommunityEventsQuery(queryClient, communityId)
}

export const InvalidateEventQueries = (queryClient: QueryClient, eventId: string) => {
  invalidate(queryClient, 'event', eventId)
  invalidate(queryClient, 'eventRegistrationTypes', eventId)
}
