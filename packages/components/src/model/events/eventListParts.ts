import {WEEK} from '../time/durations.ts'
import type {EventRecord} from './eventRecords.ts'

/**
 * Long event lists are cached, compared and sent in parts, one for each week in which events start. A request
 * names the cached versions, and the back end sends only the parts that differ.
 */
type EventListPart = {events: EventRecord[]; version: string}

/** By part name, in the order of the list. */
export type EventListParts = Record<string, EventListPart>

export type EventListVersions = Record<string, string>

export const getListPart = ({timestamp = 0}: Pick<EventRecord, 'timestamp'>) =>
  `week ${Math.floor(timestamp / WEEK)}`

export const getPartVersions = (parts: EventListParts): EventListVersions =>
  Object.fromEntries(Object.entries(parts).map(([part, {version}]) => [part, version]))

/**
 * Merges a response into the cached list: keeps unchanged parts, drops removed ones and adds the sent events.
 */
export const mergeEventList = (
  cached: EventListParts,
  sent: {events: readonly EventRecord[]; versions?: EventListVersions},
) => {
  const parts: EventListParts = {}
  for (const [part, version] of Object.entries(sent.versions ?? {})) {
    parts[part] = cached[part]?.version === version ? cached[part] : {events: [], version}
  }
  for (const event of sent.events) {
    const part = (parts[getListPart(event)] ??= {events: [], version: ''})
    part.events.push(event)
  }
  return parts
}
