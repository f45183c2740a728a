import {eventEnd, type EventRecord} from '@/model/events/eventRecords'
import {EventListViewLabel} from '@/model/events/rules/eventTexts'
import {startOfDay} from '@/model/time/dates'
import {matchesSearch, NormalizeForSearch} from '@/translations/textHelpers'

export type EventListSection = 'now' | 'past' | 'pending' | 'upcoming'

export type EventListItem =
  | {event: EventRecord; eventId: string; kind: 'event'}
  | {kind: 'day'; label: string; start: number}
  | {kind: 'listHeader'}
  | {kind: 'pendingList'}
  | {kind: 'section'; section: EventListSection}

type EventListInputs = {
  /** The latest page first, as they were loaded. Events within a page are in ascending order. */
  pages: readonly {events: readonly EventRecord[]}[]
  pendingCount: number
  searchText: string
  /** Defaults to the device's time zone. */
  timezone?: string
}

type Sections = Record<'now' | 'past' | 'upcoming', EventListItem[]>

/** Iterates over the events in ascending order. Adjacent pages may contain the same event. */
function* iterateEvents(pages: EventListInputs['pages']) {
  const seen = new Set<string>()
  for (const {events} of pages.toReversed()) {
    for (const event of events) {
      const {eventId = ''} = event
      if (seen.has(eventId)) continue
      seen.add(eventId)
      yield {event, eventId}
    }
  }
}

const sortIntoSections = ({pages, searchText, timezone}: EventListInputs, now: number) => {
  const normalizedSearch = NormalizeForSearch(searchText)
  const sections: Sections = {now: [], past: [], upcoming: []}
  let lastDay = 0
  for (const {event, eventId} of iterateEvents(pages)) {
    const {name, timestamp: start = 0} = event
    if (!start || !matchesSearch(name, normalizedSearch)) continue
    const section = eventEnd(event) <= now ? 'past' : start > now ? 'upcoming' : 'now'
    const day = startOfDay(start)
    if (section !== 'now' && day !== lastDay) {
      lastDay = day
      const label = EventListViewLabel(day, now, timezone)
      sections[section].push({kind: 'day', label, start: day})
    }
    sections[section].push({event, eventId, kind: 'event'})
  }
  return sections
}

/** The row to open the list at: the current events, else the upcoming ones, else the last past day. */
const findInitialRow = (items: readonly EventListItem[]) => {
  const present = items.findIndex(
    item => item.kind === 'section' && (item.section === 'now' || item.section === 'upcoming'),
  )
  if (present >= 0) return present
  const isPast = (item: EventListItem) =>
    item.kind === 'day' || (item.kind === 'section' && item.section === 'past')
  return Math.max(0, items.findLastIndex(isPast))
}

/** The rows of the event list: past, pending, current and upcoming events. */
export const buildEventList = (inputs: EventListInputs, now = Date.now()) => {
  const {past, now: current, upcoming} = sortIntoSections(inputs, now)
  const pending: EventListItem[] =
    inputs.pendingCount > 0 && !inputs.searchText ? [{kind: 'pendingList'}] : []
  const items: EventListItem[] = [{kind: 'listHeader'}]
  const stickyIndices: number[] = []
  const add = (section: EventListSection, rows: readonly EventListItem[]) => {
    if (!rows.length) return
    stickyIndices.push(items.length)
    items.push({kind: 'section', section}, ...rows)
  }
  add('past', past)
  add('pending', pending)
  add('now', current)
  add('upcoming', upcoming)
  return {defaultScrollIndex: findInitialRow(items), items, stickyIndices}
}

export const keyOfItem = (item: EventListItem) => {
  switch (item.kind) {
    case 'day':
      return String(item.start)
    case 'event':
      return item.eventId
    case 'section':
      return item.section
    default:
      return item.kind
  }
}

/** The heading above the first event after `time`, or the last heading if there is no such event. */
export const findRowOfTime = (items: readonly EventListItem[], time: number) => {
  const next = items.findIndex(item => item.kind === 'event' && (item.event.timestamp ?? 0) > time)
  const above = next < 0 ? items : items.slice(0, next)
  return Math.max(
    0,
    above.findLastIndex(item => item.kind !== 'event'),
  )
}
