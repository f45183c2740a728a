import {useNavigation} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import {InvalidateEventLists, InvalidateEventQueries} from '@/model/events/queries/invalidateEvents'
import {InvalidateCommunityChecklist} from '@/model/groups/useFetchCommunityChecklist'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

type SavedEvent = {communityId: string; eventId: string}

/**
 * Refreshes the event lists after an event was created. Returns a function that opens the event on top of its
 * list.
 */
export const useOpenSavedEvent = () => {
  const client = useQueryClient()
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  return ({communityId, eventId}: SavedEvent) => {
    InvalidateEventQueries(client, eventId)
    InvalidateEventLists(client, communityId)
    if (communityId) void InvalidateCommunityChecklist(communityId, client)
    return () => {
      // The user may have left the screen while the event was being saved.
      if (!screen.isFocused()) return
      if (communityId) navigation.goToGroup_Events(communityId)
      else navigation.goToMyEventsScreen()
      // Opens the list first, so that "back" on the event leads there.
      setTimeout(() => {
        if (communityId) navigation.goToEvent({communityId, eventId})
        else navigation.goToMyEvents_EventDetails({eventId})
      }, 100)
    }
  }
}
