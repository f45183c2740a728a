import {useQueryClient} from '@tanstack/react-query'
import {InvalidateEventLists, InvalidateEventQueries} from '@/model/events/queries/invalidateEvents'
import {InvalidateCommunityChecklist} from '@/model/groups/useFetchCommunityChecklist'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

type SavedEvent = {communityId: string; eventId: string}

/** Opens an event that has just been made, above the list that it now stands in. */
export const useOpenSavedEvent = () => {
  const client = useQueryClient()
  const navigation = useZorviNavigation()
  return ({communityId, eventId}: SavedEvent) => {
    InvalidateEventQueries(client, eventId)
    InvalidateEventLists(client, communityId)
    if (communityId) navigation.goToGroup_Events(communityId)
    else navigation.goToMyEventsScreen()
    if (communityId) void InvalidateCommunityChecklist(communityId, client)
    // The list first, so that it lies beneath the event.
    setTimeout(() => {
      if (communityId) navigation.goToEvent({communityId, eventId})
      else navigation.goToMyEvents_EventDetails({eventId})
    }, 100)
  }
}
