import {Listeners, type SharedListenerKind} from '../data/Listeners'

/** The profile is for everybody, and the counters are the person's own. */
const staying: readonly string[] = [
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
    if (staying.includes(kind)) continue
    entries[communityId]?.off?.()
    delete entries[communityId]
  }
}
