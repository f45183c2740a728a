import {eventEnd} from '../../../components/src/model/events/eventRecords.ts'
import type {Database} from '../database/Database.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {changeMember, readMetrics} from '../records/membership.ts'
import type {MemberRecord} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {startOfMonth} from './localTime.ts'
import {
  hasEnded,
  hostingGroupIds,
  hostIds,
  readAllEvents,
  readAnswer,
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

/** The id of each member's inviter, by the member's id. */
const readInviters = (database: Database, groupId: string) =>
  database.read<Record<string, string>>(`communityInviters/${groupId}`) ?? {}

/** Hosts don't count as attendees of their own events. */
function computeMetrics(database: Database, groupId: string, now: number) {
  const metricsByUser = new Map<string, Metrics>()
  const count = (userId: string, field: keyof Metrics) => {
    const metrics = metricsByUser.get(userId) ?? noMetrics
    metricsByUser.set(userId, {...metrics, [field]: metrics[field] + 1})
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
  return metricsByUser
}

/** Counts the metrics of all members from the stored records, so that any change of these is included. */
function updateMetrics(database: Database, groupId: string, now = Date.now()) {
  const members = database.read<Record<string, MemberRecord>>(`communityMembers/${groupId}`) ?? {}
  const metricsByUser = computeMetrics(database, groupId, now)
  const storedMetrics = database.read<object>(`communityMemberMetrics/${groupId}`) ?? {}
  for (const [userId, {metrics}] of Object.entries(members)) {
    // Most members of a large group have no metrics.
    if (!metrics && !metricsByUser.has(userId) && !(userId in storedMetrics)) continue
    const {allTimeInviteCount, ...visits} = metricsByUser.get(userId) ?? noMetrics
    if ((metrics?.allTimeInviteCount ?? 0) !== allTimeInviteCount) {
      changeMember(database, groupId, userId, {'metrics/allTimeInviteCount': allTimeInviteCount})
    }
    const stored = {...noMetrics, ...readMetrics(database, groupId, userId)}
    if (
      Object.entries(visits).every(([field, count]) => stored[field as keyof Metrics] === count)
    ) {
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
      const [userId] = rest
      // Most RSVPs don't change the metrics: only attendees who have checked in count.
      const isCounted = (groupId: string) =>
        !userId ||
        Boolean(readAnswer(database, second, userId)?.checkedIn) ||
        database.read(`communityMemberMetrics/${groupId}/${userId}`) !== null
      for (const groupId of event ? hostingGroupIds(event) : []) {
        if (isCounted(groupId)) groupIds.add(groupId)
      }
    }
    // An event was removed from the group's list, or somebody joined or left.
    const isMembership = area === 'communityMembers' || area === 'communityAlumni'
    if ((area === 'communityEvents' || isMembership) && isRecord) groupIds.add(first)
  }
  for (const groupId of groupIds) updateMetrics(database, groupId)
}

/**
 * Updates metrics that change with time: hosts are counted when their event has ended, and monthly counts
 * restart at each month's start. Safe to run at any interval.
 */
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
