import {Listeners, type SharedListenerKind} from '@/model/data/database/Listeners'
import {type EventsRootState, selectAllCommunityEventIds} from '@/model/events/eventsSelectors'
import type {AppThunk} from '@/model/store/thunk'

/** Group profiles are public, and the counters belong to the user. */
const keptKinds: readonly string[] = [
  'COMMUNITY_IMPRESSIONS',
  'COMMUNITY_INTERACTIONS',
  'COMMUNITY_PROFILES',
] satisfies SharedListenerKind[]

/**
 * Detaches the listeners of a group that the user has left. Its stored data is deleted, so the listeners must
 * load everything again if the user rejoins.
 */
export const detachGroupListeners = (communityId: string) => {
  for (const [kind, entries] of Object.entries(Listeners)) {
    if (keptKinds.includes(kind)) continue
    entries[communityId]?.off?.()
    delete entries[communityId]
  }
}

/**
 * Detaches the listeners of a group's events. Call it before the events are removed from the store. If the
 * user opens one of them again, a new listener loads the whole record.
 */
export const detachGroupEvents =
  (communityId: string): AppThunk<void, EventsRootState> =>
  (_, getState) => {
    for (const eventId of Object.keys(selectAllCommunityEventIds(getState())[communityId] ?? {})) {
      Listeners.EVENT[eventId]?.off?.()
      delete Listeners.EVENT[eventId]
    }
  }
