import {useNavigation} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import {InvalidateEventLists, InvalidateEventQueries} from '@/model/events/queries/invalidateEvents'
import {InvalidateCommunityChecklist} from '@/model/groups/useFetchCommunityChecklist'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

type SavedEvent = {communityId: string; eventId: string}

/** Refreshes the lists for an event that has just been made; answers what opens it above its list. */
export const useOpenSavedEvent = () => {
  const client = useQueryClient()
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  return ({communityId, eventId}: SavedEvent) => {
    InvalidateEventQueries(client, eventId)
    InvalidateEventLists(client, communityId)
    if (communityId) void InvalidateCommunityChecklist(communityId, client)
    return () => {
      // Whoever has left meanwhile stays where they are.
      if (!screen.isFocused()) return
      if (communityId) navigation.goToGroup_Events(communityId)
      else navigation.goToMyEventsScreen()
      // The list first, so that it lies beneath the event.
      setTimeout(() => {
        if (communityId) navigation.goToEvent({communityId, eventId})
        else navigation.goToMyEvents_EventDetails({eventId})
      }, 100)
    }
  }
}
