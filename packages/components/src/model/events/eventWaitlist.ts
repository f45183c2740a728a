import {weakMapMemoize} from '@reduxjs/toolkit'
import {type EventAttendance, type EventRecord, RsvpStatus} from './eventRecords'

export type EventWaitlist = {
  /** in the order served; each is followed by the guests who have an account */
  confirmedUserIds: string[]
  /** the event is full, or somebody waits */
  hasWaitlist: boolean
  remainingCapacity: number
  totalCapacity: number
  /** in the order in which they will be served */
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
    // Those who came in the same moment stand in the same order on every device.
    .sort(
      (one, other) => one.registeredAt - other.registeredAt || (one.userId < other.userId ? -1 : 1),
    )
  let taken = 0
  for (const {guests, isCheckedIn, userId} of parties) {
    taken += 1 + guests.length
    // The places taken only grow: once a party doesn't fit, no later one does.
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
 * Who has a place, and who waits: strictly first come, first served. Once a party doesn't fit, all
 * later ones wait, and they count too; but whoever was let in waits no more. Hosts take no place.
 * Worked out once for all who ask.
 */
export const GetEventWaitlist = weakMapMemoize(computeWaitlist)
