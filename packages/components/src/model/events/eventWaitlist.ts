import {weakMapMemoize} from '@reduxjs/toolkit'
import {type EventAttendance, type EventRecord, RsvpStatus} from './eventRecords'

export type EventWaitlist = {
  /** by registration time; guests with an account follow the attendee who brought them */
  confirmedUserIds: string[]
  /** the event is full or somebody is waitlisted */
  hasWaitlist: boolean
  remainingCapacity: number
  totalCapacity: number
  /** in the order in which they get a place */
  waitlistUserIds: string[]
}

const computeWaitlist = (
  event: EventRecord | null | undefined,
  attendance: EventAttendance | null | undefined,
): EventWaitlist | null => {
  if (!event || !attendance) return null
  const waitlist: EventWaitlist = {
    confirmedUserIds: [],
    hasWaitlist: false,
    remainingCapacity: 0,
    totalCapacity: 0,
    waitlistUserIds: [],
  }
  if (event.canceled) return waitlist
  waitlist.totalCapacity = event.attendanceCapacity ?? Number.MAX_SAFE_INTEGER
  const parties = Object.entries(attendance)
    .filter(([userId, {going}]) => going === RsvpStatus.GOING && !event.hostUserIds?.[userId])
    .map(([userId, {checkedIn = false, guests = {}, timestampLastModified = 0}]) => ({
      guests: Object.values(guests),
      isCheckedIn: checkedIn,
      registeredAt: timestampLastModified,
      userId,
    }))
    // The user id breaks ties, so that all devices show the same order.
    .sort(
      (one, other) => one.registeredAt - other.registeredAt || (one.userId < other.userId ? -1 : 1),
    )
  let taken = 0
  for (const {guests, isCheckedIn, userId} of parties) {
    taken += 1 + guests.length
    // `taken` never decreases: once a party doesn't fit, no later one does.
    const list =
      isCheckedIn || taken <= waitlist.totalCapacity
        ? waitlist.confirmedUserIds
        : waitlist.waitlistUserIds
    list.push(userId, ...guests.flatMap(guest => guest.userId || []))
  }
  waitlist.remainingCapacity = Math.max(0, waitlist.totalCapacity - taken)
  waitlist.hasWaitlist = waitlist.remainingCapacity === 0 || waitlist.waitlistUserIds.length > 0
  return waitlist
}

/**
 * Assigns places by registration time. Once a party doesn't fit, all later ones are waitlisted, and they
 * count towards the capacity. Attendees who have checked in are always confirmed. Hosts don't take a place.
 * The result is memoized.
 */
export const GetEventWaitlist = weakMapMemoize(computeWaitlist)
