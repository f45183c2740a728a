import {createSelector} from '@reduxjs/toolkit'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {addDays, startOfDay} from '@/model/time/dates'
import {MINUTE} from '@/model/time/durations'
import {eventEnd, type EventRecord} from './eventRecords'
import {type EventsRootState, selectAllCommunityEventIds, selectAllEvents} from './eventsSelectors'

export const EventBucket = {
  IN_NEXT_MONTH: 'inNextMonth',
  IN_NEXT_WEEK: 'inNextWeek',
  IN_PROGRESS: 'inProgress',
  MORE_THAN_ONE_MONTH: 'moreThanOneMonth',
  PAST: 'past',
  TODAY: 'today',
  UNKNOWN: 'unknown',
} as const
export type EventBucket = (typeof EventBucket)[keyof typeof EventBucket]

/** How far away an event is, in days of its time zone. */
export const findEventBucket = (event: EventRecord, now = Date.now()): EventBucket => {
  const {timestamp: start = 0, timezone} = event
  const isAhead = (days: number) => start >= addDays(startOfDay(now, timezone), days, timezone)
  if (now >= start && now < eventEnd(event)) return EventBucket.IN_PROGRESS
  if (isAhead(30)) return EventBucket.MORE_THAN_ONE_MONTH
  if (isAhead(7)) return EventBucket.IN_NEXT_MONTH
  if (isAhead(1)) return EventBucket.IN_NEXT_WEEK
  return start >= startOfDay(now) ? EventBucket.TODAY : EventBucket.PAST
}

/** The group's events that have a start time, earliest first. */
export const selectSortedActiveCommunityEvents = createSelector(
  [selectActiveCommunityId, selectAllCommunityEventIds, selectAllEvents],
  (communityId, eventIds, events) =>
    Object.keys(eventIds[communityId] ?? {})
      .flatMap(eventId => events[eventId] ?? [])
      .filter(({timestamp}) => timestamp)
      .sort((one, other) => (one.timestamp ?? 0) - (other.timestamp ?? 0)),
)

/** @public */
export const selectActiveGroupHasPastEvents = createSelector(
  [({events}: EventsRootState) => events.communityHasPastEvents, selectActiveCommunityId],
  (hasPastEvents, communityId) => hasPastEvents?.[communityId] ?? false,
)

/** Omits empty buckets. Past events are sorted latest first. */
export const selectActiveCommunityBucketizedEvents = createSelector(
  // Recomputed every minute, because events change their bucket as time passes.
  [selectSortedActiveCommunityEvents, () => Math.floor(Date.now() / MINUTE) * MINUTE],
  (events, now) => {
    const buckets: Partial<Record<EventBucket, EventRecord[]>> = {}
    for (const event of events) (buckets[findEventBucket(event, now)] ??= []).push(event)
    buckets.past?.reverse()
    return buckets
  },
)

/** @public */
export const selectNumUpcomingEvents = createSelector(
  [selectActiveCommunityBucketizedEvents],
  ({past: _past, unknown: _unknown, ...coming}) => Object.values(coming).flat().length,
)
