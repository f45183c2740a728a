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
  const answered = (status: RsvpStatus) =>
    byName(attendance, ({going}, userId) => going === status && isGuest(userId))
  const waitlist = GetEventWaitlist(event, attendance)
  const hasPlaces = typeof event?.attendanceCapacity === 'number'
  return {
    /** Where places are few, in the order served; otherwise by name, like all the others. */
    going: hasPlaces ? (waitlist?.confirmedUserIds ?? []) : answered(RsvpStatus.GOING),
    hosts: byName(attendance, ({hosting}) => hosting === true),
    interested: answered(RsvpStatus.INTERESTED),
    invited: answered(RsvpStatus.INVITED),
    notGoing: answered(RsvpStatus.NOT_GOING),
    waitlisted: waitlist?.waitlistUserIds ?? [],
  }
}

/** The ids of those who answered an event, by answer; hosts stand apart. */
export const listEventRsvps = weakMapMemoize(listRsvps)

export const selectEventRsvps = (state: EventsRootState, eventId: string) =>
  listEventRsvps(selectEvent(state, eventId), selectEventAttendance(state, eventId))
