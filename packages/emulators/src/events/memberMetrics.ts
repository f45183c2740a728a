import type {Database} from '../database/Database.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {changeMember, readMetrics} from '../records/membership.ts'
import type {MemberRecord} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {startOfMonth} from './clock.ts'
import {
  eventEnd,
  hasEnded,
  hostingGroupIds,
  hostIds,
  readAllEvents,
  readAttendance,
  readEvent,
} from './eventRecords.ts'
import {removeMilestones} from './milestones.ts'

const noMetrics = {
  allTimeEventAttendanceCount: 0,
  allTimeHostCount: 0,
  allTimeInviteCount: 0,
  currentMonthEventAttendanceCount: 0,
}
type Metrics = typeof noMetrics

const listEvents = (database: Database, groupId: string) =>
  readAllEvents(database).filter(
    ({event}) => !event.isDraft && !event.canceled && hostingGroupIds(event).includes(groupId),
  )

/** Who brought each newcomer, by the newcomers' ids; see `noteInviter`. */
const readInviters = (database: Database, groupId: string) =>
  database.read<Record<string, string>>(`communityInviters/${groupId}`) ?? {}

/** Hosting an event counts as hosting alone: nobody counts one event twice. */
function computeMetrics(database: Database, groupId: string, now: number) {
  const numbers = new Map<string, Metrics>()
  const count = (userId: string, field: keyof Metrics) => {
    const known = numbers.get(userId) ?? noMetrics
    numbers.set(userId, {...known, [field]: known[field] + 1})
  }
  const month = startOfMonth(now, zoneOfGroup(database, groupId))
  for (const {event, eventId} of listEvents(database, groupId)) {
    const hosts = hostIds(event)
    if (hasEnded(event, now)) for (const userId of hosts) count(userId, 'allTimeHostCount')
    for (const [userId, {checkedIn}] of Object.entries(readAttendance(database, eventId))) {
      if (!checkedIn || hosts.includes(userId)) continue
      count(userId, 'allTimeEventAttendanceCount')
      if ((event.timestamp ?? 0) >= month) count(userId, 'currentMonthEventAttendanceCount')
    }
  }
  for (const [userId, inviterId] of Object.entries(readInviters(database, groupId))) {
    const hasCome = ['communityMembers', 'communityAlumni'].some(
      list => database.read(`${list}/${groupId}/${userId}`) !== null,
    )
    if (hasCome) count(inviterId, 'allTimeInviteCount')
  }
  return numbers
}

/** Members' numbers are counted over the records, so that whatever changes those changes them. */
function updateMetrics(database: Database, groupId: string, now = Date.now()) {
  const members = database.read<Record<string, MemberRecord>>(`communityMembers/${groupId}`) ?? {}
  const numbers = computeMetrics(database, groupId, now)
  for (const [userId, {metrics}] of Object.entries(members)) {
    const {allTimeInviteCount, ...visits} = numbers.get(userId) ?? noMetrics
    if ((metrics?.allTimeInviteCount ?? 0) !== allTimeInviteCount) {
      changeMember(database, groupId, userId, {'metrics/allTimeInviteCount': allTimeInviteCount})
    }
    const known = {...noMetrics, ...readMetrics(database, groupId, userId)}
    if (Object.entries(visits).every(([field, count]) => known[field as keyof Metrics] === count)) {
      continue
    }
    database.write({[`communityMemberMetrics/${groupId}/${userId}`]: visits})
    removeMilestones(database, groupId, userId)
  }
}

export const onMetricSourcesChanged: DatabaseTrigger = ({database}, paths) => {
  const groupIds = new Set<string>()
  for (const [area, first = '', second = '', ...rest] of paths) {
    const isRecord = second !== '' && rest.length === 0
    if (area === 'eventAttendance' || (area === 'events' && isRecord)) {
      const event = readEvent(database, second)
      for (const groupId of event ? hostingGroupIds(event) : []) groupIds.add(groupId)
    }
    // An event that left the group's list, or somebody who came.
    if ((area === 'communityEvents' || area === 'communityMembers') && isRecord) groupIds.add(first)
  }
  for (const groupId of groupIds) updateMetrics(database, groupId)
}

/** Hosts have hosted once their event is over, and each month begins at none; run it often. */
export function updateDueMetrics({database}: World, now = Date.now()) {
  for (const groupId of Object.keys(database.read<object>('communities') ?? {})) {
    const path = `membersCountedAt/${groupId}`
    const countedAt = database.readNumber(path)
    const isDue =
      countedAt < startOfMonth(now, zoneOfGroup(database, groupId)) ||
      listEvents(database, groupId).some(({event}) => {
        const end = eventEnd(event)
        return end > countedAt && end <= now
      })
    if (!isDue) continue
    updateMetrics(database, groupId, now)
    database.write({[path]: now})
  }
}
