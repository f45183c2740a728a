import type {EventAttendance} from '@/model/events/eventRecords'
import {RsvpStatus} from '@/model/events/eventRecords'
import {FilterMemberByName} from '@/model/members/FilterMemberByName'
import {sortByName} from '@/translations/nameOrder'

type AttendanceRow = {kind: 'going' | 'others' | 'results'} | {kind: 'person'; userId: string}

export type Snapshot = {going: readonly string[]; others: readonly string[]}

/**
 * Keeps the order of the rows while the check-in list is open, whatever attendees change. Users who register
 * or are checked in later are added at the end.
 */
export const updateSnapshot = (
  previous: Snapshot | null,
  attendance: EventAttendance,
  hostIds: ReadonlySet<string>,
): Snapshot => {
  const people = Object.keys(attendance).filter(userId => !hostIds.has(userId))
  const isGoing = (userId: string) => attendance[userId]?.going === RsvpStatus.GOING
  if (!previous) {
    const byName = (userIds: readonly string[]) =>
      sortByName(userIds, userId => attendance[userId]?.fullName)
    const others = people.filter(id => !isGoing(id) && attendance[id]?.checkedIn)
    return {
      going: [...byName([...hostIds]), ...byName(people.filter(isGoing))],
      others: byName(others),
    }
  }
  const listed = new Set([...previous.going, ...previous.others])
  const added = people.filter(userId => !listed.has(userId))
  // Checking in a user without an RSVP also sets it to "going". They still belong to "others".
  const isCheckedIn = (userId: string) => attendance[userId]?.checkedIn === true
  const goingAdded = added.filter(userId => isGoing(userId) && !isCheckedIn(userId))
  const othersAdded = added.filter(isCheckedIn)
  if (goingAdded.length + othersAdded.length === 0) return previous
  return {going: [...previous.going, ...goingAdded], others: [...previous.others, ...othersAdded]}
}

export const buildAttendanceRows = (
  {going, others}: Snapshot,
  attendance: EventAttendance,
  filter: string,
): AttendanceRow[] => {
  const people = (userIds: readonly string[]) =>
    userIds.map(userId => ({kind: 'person' as const, userId}))
  if (filter.trim()) {
    const found = [...going, ...others].filter(id =>
      FilterMemberByName(attendance[id]?.fullName ?? '', filter),
    )
    return [{kind: 'results'}, ...people(found)]
  }
  return [{kind: 'going'}, ...people(going), {kind: 'others'}, ...people(others)]
}

/** Hosts always count as attending. */
export const countAttendees = (attendance: EventAttendance, hostIds: ReadonlySet<string>) =>
  hostIds.size +
  Object.entries(attendance).filter(([id, {checkedIn}]) => checkedIn && !hostIds.has(id)).length
