import {weakMapMemoize} from '@reduxjs/toolkit'
import {SortByFullName} from '@/model/members/memberOrder'
import {
  type EventAttendance,
  type EventAttendanceRecord,
  type EventRecord,
  RsvpStatus,
} from './eventRecords'
import {type EventsRootState, selectEvent, selectEventAttendance} from './eventsSelectors'
import {GetEventWaitlist} from './eventWaitlist'

const byName = (
  attendance: EventAttendance,
  isListed: (answer: EventAttendanceRecord, userId: string) => boolean,
) =>
  Object.entries(attendance)
    .filter(([userId, answer]) => isListed(answer, userId))
    .sort(([, one], [, other]) => SortByFullName(one, other))
    .map(([userId]) => userId)

const listRsvps = (event: EventRecord | undefined, attendance: EventAttendance = {}) => {
  const isGuest = (userId: string) => !event?.hostUserIds?.[userId]
  const withStatus = (status: RsvpStatus) =>
    byName(attendance, ({going}, userId) => going === status && isGuest(userId))
  const waitlist = GetEventWaitlist(event, attendance)
  const hasPlaces = typeof event?.attendanceCapacity === 'number'
  return {
    /** By registration time if places are limited, otherwise by name like the other lists. */
    going: hasPlaces ? (waitlist?.confirmedUserIds ?? []) : withStatus(RsvpStatus.GOING),
    hosts: byName(attendance, ({hosting}) => hosting === true),
    interested: withStatus(RsvpStatus.INTERESTED),
    invited: withStatus(RsvpStatus.INVITED),
    notGoing: withStatus(RsvpStatus.NOT_GOING),
    waitlisted: waitlist?.waitlistUserIds ?? [],
  }
}

/** User ids by RSVP status. Hosts are listed separately. */
export const listEventRsvps = weakMapMemoize(listRsvps)

export const selectEventRsvps = (state: EventsRootState, eventId: string) =>
  listEventRsvps(selectEvent(state, eventId), selectEventAttendance(state, eventId))
