import type {EventAttendance} from '@/model/events/eventRecords'
import {RsvpStatus} from '@/model/events/eventRecords'
import {sortByName} from '@/translations/nameOrder'
import {NormalizeForSearch} from '@/translations/textHelpers'

type AttendanceRow = {kind: 'going' | 'others' | 'results'} | {kind: 'person'; userId: string}

export type Snapshot = {going: readonly string[]; others: readonly string[]}

/**
 * Rows keep their place while a list is open, whatever people answer meanwhile. Whoever registers or
 * is let in after that comes at the end.
 */
export const updateSnapshot = (
  last: Snapshot | null,
  attendance: EventAttendance,
  hostIds: ReadonlySet<string>,
): Snapshot => {
  const people = Object.keys(attendance).filter(userId => !hostIds.has(userId))
  const isGoing = (userId: string) => attendance[userId]?.going === RsvpStatus.GOING
  if (!last) {
    const byName = (userIds: readonly string[]) =>
      sortByName(userIds, userId => attendance[userId]?.fullName)
    const others = people.filter(id => !isGoing(id) && attendance[id]?.checkedIn)
    return {
      going: [...byName([...hostIds]), ...byName(people.filter(isGoing))],
      others: byName(others),
    }
  }
  const seen = new Set([...last.going, ...last.others])
  const added = people.filter(userId => !seen.has(userId))
  // Whoever is let in without having registered is registered by that.
  const isIn = (userId: string) => attendance[userId]?.checkedIn === true
  const goingAdded = added.filter(userId => isGoing(userId) && !isIn(userId))
  const othersAdded = added.filter(isIn)
  if (goingAdded.length + othersAdded.length === 0) return last
  return {going: [...last.going, ...goingAdded], others: [...last.others, ...othersAdded]}
}

const hasWordWith = (name: string, filter: string) =>
  name.startsWith(filter) || name.split(/\s+/).some(word => word.startsWith(filter))

export const buildAttendanceRows = (
  {going, others}: Snapshot,
  attendance: EventAttendance,
  filter: string,
): AttendanceRow[] => {
  const people = (userIds: readonly string[]) =>
    userIds.map(userId => ({kind: 'person' as const, userId}))
  const wanted = NormalizeForSearch(filter)
  if (wanted) {
    const found = [...going, ...others].filter(id =>
      hasWordWith(NormalizeForSearch(attendance[id]?.fullName), wanted),
    )
    return [{kind: 'results'}, ...people(found)]
  }
  return [{kind: 'going'}, ...people(going), {kind: 'others'}, ...people(others)]
}

/** Hosts are there anyway. */
export const countAttendees = (attendance: EventAttendance, hostIds: ReadonlySet<string>) =>
  hostIds.size +
  Object.entries(attendance).filter(([id, {checkedIn}]) => checkedIn && !hostIds.has(id)).length
