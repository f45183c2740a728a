import {WEEK} from '../time/durations.ts'
import type {EventRecord} from './eventRecords.ts'

/**
 * A long list of events is kept, compared and sent in parts, the events that start in one week each.
 * Whoever asks names the versions that they know, and is sent the other parts.
 */
type EventListPart = {events: EventRecord[]; version: string}

/** In the order of the list. */
export type EventListParts = Record<string, EventListPart>

export type EventListVersions = Record<string, string>

export const getListPart = ({timestamp = 0}: Pick<EventRecord, 'timestamp'>) =>
  `week ${Math.floor(timestamp / WEEK)}`

export const getPartVersions = (parts: EventListParts): EventListVersions =>
  Object.fromEntries(Object.entries(parts).map(([part, {version}]) => [part, version]))

/** The list as it now is: what was known, without the parts that are gone, and what was sent. */
export const mergeEventList = (
  known: EventListParts,
  sent: {events: readonly EventRecord[]; versions?: EventListVersions},
) => {
  const parts: EventListParts = {}
  for (const [part, version] of Object.entries(sent.versions ?? {})) {
    parts[part] = known[part]?.version === version ? known[part] : {events: [], version}
  }
  for (const event of sent.events) {
    const part = (parts[getListPart(event)] ??= {events: [], version: ''})
    part.events.push(event)
  }
  return parts
}
