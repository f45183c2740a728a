import {Listeners, type SharedListenerKind} from '@/model/data/database/Listeners'
import {type EventsRootState, selectAllCommunityEventIds} from '@/model/events/eventsSelectors'
import type {AppThunk} from '@/model/store/thunk'

/** The profile is for everybody, and the counters are the person's own. */
const keptKinds: readonly string[] = [
  'COMMUNITY_IMPRESSIONS',
  'COMMUNITY_INTERACTIONS',
  'COMMUNITY_PROFILES',
] satisfies SharedListenerKind[]

/**
 * Ends what follows a group that the person has left. What the device holds of the group is gone,
 * so that whoever comes back has to load it anew.
 */
export const detachGroupListeners = (communityId: string) => {
  for (const [kind, entries] of Object.entries(Listeners)) {
    if (keptKinds.includes(kind)) continue
    entries[communityId]?.off?.()
    delete entries[communityId]
  }
}

/**
 * The events of a group are forgotten with it. To be called before that: whoever opens one of them again
 * has to be told of all of it, which a listener that went on would not do.
 */
export const detachGroupEvents =
  (communityId: string): AppThunk<void, EventsRootState> =>
  (_, getState) => {
    for (const eventId of Object.keys(selectAllCommunityEventIds(getState())[communityId] ?? {})) {
      Listeners.EVENT[eventId]?.off?.()
      delete Listeners.EVENT[eventId]
    }
  }
