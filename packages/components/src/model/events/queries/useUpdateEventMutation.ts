import {useQueryClient} from '@tanstack/react-query'
import {useApiUpdateMutation} from '@/model/data/calls/apiQueries'
import {InvalidateEventLists, InvalidateEventQueries} from './invalidateEvents'

export type EventUpdateRequest = {
  /** The values of the updated fields when the user opened the form. */
  asRead?: Record<string, unknown> | null
  eventId: string
  isDraft?: boolean
  /** Makes retries idempotent, so that members are notified only once. */
  requestId?: string
  type: 'event'
  /** Each replaces the stored value. */
  updates: Record<string, unknown>
}

/** Updates an event and refetches the queries that contain it. */
export const useUpdateEventMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiUpdateMutation<unknown, EventUpdateRequest>({
    // Fails immediately while offline, instead of being sent later.
    networkMode: 'always',
    // Also after an error, which may mean that another user has changed the event.
    onSettled: (_, _error, {eventId}) => {
      InvalidateEventLists(client, communityId)
      InvalidateEventQueries(client, eventId)
    },
  })
}
