import type {CheckInMilestoneRecord} from '../../../components/src/model/auth/settings/userSettingsRecord.ts'
import {eventEnd} from '../../../components/src/model/events/eventRecords.ts'
import type {Database} from '../database/Database.ts'
import {readMetrics} from '../records/membership.ts'
import {hostingGroupIds} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'

/** The app celebrates a member's first and tenth event. */
const milestones = [
  [1, 'firstCheckIn'],
  [10, 'tenthCheckIn'],
] as const

const milestonePath = (groupId: string, userId: string, variant: string) =>
  `userSettings/${userId}/groupSettings/${groupId}/checkInMilestoneByVariant/${variant}`

const countVisits = (database: Database, groupId: string, userId: string) =>
  readMetrics(database, groupId, userId).allTimeEventAttendanceCount ?? 0

/** Stores a milestone that an attendee has reached by checking in. */
export function storeMilestones(database: Database, event: EventRecord, userId: string) {
  const {eventId} = event
  for (const groupId of hostingGroupIds(event)) {
    const visits = countVisits(database, groupId, userId)
    const [count, variant] = milestones.find(([target]) => target === visits) ?? []
    if (!variant) continue
    database.write({
      [`eventMilestones/${eventId}/${count}/${userId}`]: true,
      [milestonePath(groupId, userId, variant)]: {eventEndsAt: eventEnd(event), eventId, variant},
    })
  }
}

/** Removes milestones that the member no longer reaches, for example after a mistaken check-in was undone. */
export function removeMilestones(database: Database, groupId: string, userId: string) {
  const visits = countVisits(database, groupId, userId)
  for (const [count, variant] of milestones) {
    const path = milestonePath(groupId, userId, variant)
    const reached = visits < count && database.read<CheckInMilestoneRecord>(path)
    if (!reached) continue
    database.write({
      [path]: null,
      ...(reached.eventId && {[`eventMilestones/${reached.eventId}/${count}/${userId}`]: null}),
    })
  }
}
