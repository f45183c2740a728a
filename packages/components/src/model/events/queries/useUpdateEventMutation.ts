import {useQueryClient} from '@tanstack/react-query'
import {useApiUpdateMutation} from '@/model/data/calls/apiQueries'
import {InvalidateEventLists, InvalidateEventQueries} from './invalidateEvents'

export type EventUpdateRequest = {
  /** The same fields as they stood when the person read them. */
  asRead?: Record<string, unknown> | null
  eventId: string
  isDraft?: boolean
  /** A change that members hear of is made and told once, however often it is asked for. */
  requestId?: string
  type: 'event'
  /** Each replaces the stored value. */
  updates: Record<string, unknown>
}

/** Changes a stored event; whoever shows it, or a list with it, asks again. */
export const useUpdateEventMutation = (communityId: string) => {
  const client = useQueryClient()
  return useApiUpdateMutation<unknown, EventUpdateRequest>({
    // Offline it fails at once: a change must not be sent by itself later.
    networkMode: 'always',
    // Also of a refused change: somebody else may have made another one.
    onSettled: (_, _error, {eventId}) => {
      InvalidateEventLists(client, communityId)
      InvalidateEventQueries(client, eventId)
    },
  })
}
