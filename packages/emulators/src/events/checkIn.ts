import type {Database} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {FunctionError} from '../FunctionError.ts'
import {readHold} from '../payments/events/eventHolds.ts'
import {postponePayment} from '../payments/events/refund.ts'
import {hasSettings} from '../records/people.ts'
import {recordVisit} from '../records/presence.ts'
import type {Person} from '../signIn/Accounts.ts'
import {
  hasEnded,
  hostingGroupIds,
  readAnswer,
  readAttendance,
  walkInsPath,
  wasAddedBy,
} from './eventRecords.ts'
import type {Attendance, EventRecord, Guest} from './eventRecords.ts'
import {canEditEvent, mayRegister} from './eventRights.ts'
import {storeMilestones} from './milestones.ts'
import {listTypes, listWaiting} from './places.ts'
import {
  attendeeFields,
  buildPendingEventsTimestamp,
  buildPendingEventsTimestampsOfGroups,
} from './saveEvent.ts'

const selfCheckInPeriod = 30 * 60 * 1000

/** `answer` is missing if they had none. */
type WalkIn = {answer?: Attendance; registeredAt: number}

type CheckIn = {checkedIn: boolean; guestId?: string; registrationTypeId: string; userId: string}

/**
 * Hosts check in anybody at any time. Attendees with a place check in themselves, from 30 minutes before the
 * start.
 */
export function checkIn(database: Database, event: EventRecord, person: Person, request: CheckIn) {
  const {checkedIn, guestId, registrationTypeId, userId} = request
  const now = Date.now()
  const isEditor = canEditEvent(database, event, person)
  if (!isEditor && userId !== person.userId) {
    throw new FunctionError('permission-denied', 'Only hosts check others in')
  }
  if (!isEditor && now <= (event.timestamp ?? 0) - selfCheckInPeriod) {
    throw new FunctionError('failed-precondition', 'Check-in has not opened yet')
  }
  if (event.canceled) throw new FunctionError('failed-precondition', 'This event is canceled')
  const eventId = event.eventId ?? ''
  const path = `eventAttendance/v2/${eventId}/${userId}`
  const current = readAnswer(database, eventId, userId)
  if (guestId) {
    if (!current?.guests?.[guestId]) throw new FunctionError('not-found', 'There is no such guest')
    database.write({
      [`${path}/guests/${guestId}/checkedIn`]: checkedIn,
      [`${path}/lastUpdatedAt`]: now,
    })
    return
  }
  if (Boolean(current?.checkedIn) === checkedIn) return
  if (!isEditor && current?.going !== 'yes') {
    throw new FunctionError('failed-precondition', 'Register first')
  }
  const isWaiting = () => listWaiting(event, readAttendance(database, eventId)).includes(userId)
  if (!isEditor && checkedIn && isWaiting()) {
    throw new FunctionError('failed-precondition', 'Only hosts let in people on the waitlist')
  }
  if (checkedIn && !mayRegister(database, eventId, event, {byUserId: person.userId, userId})) {
    throw new FunctionError('permission-denied', 'They can’t be registered for this event')
  }
  const walkInPath = `${walkInsPath(eventId)}/${userId}`
  const walkIn = checkedIn || !isEditor ? null : database.read<WalkIn>(walkInPath)
  const wasInvited = [current, walkIn?.answer].some(answer => answer?.going === 'invited')
  // Makes the user's devices reload their events. Deleted accounts stay on the hosts' list.
  const listChange = hasSettings(database, userId) && {
    ...buildPendingEventsTimestamp(database, `userSettings/${userId}`),
    ...(wasInvited && buildPendingEventsTimestampsOfGroups(database, event)),
  }
  // The host has checked in the wrong person. Users who have registered since then stay registered.
  if (walkIn && walkIn.registeredAt === current?.timestampLastModified) {
    const {answer} = walkIn
    database.write({
      ...listChange,
      [path]: answer ? {...answer, lastUpdatedAt: now} : null,
      [walkInPath]: null,
    })
    return
  }
  // People who come without having registered are registered now.
  const types = listTypes(event).filter(({goingStatus}) => goingStatus === 'yes')
  const chosen = types.find(({id}) => id === registrationTypeId) ?? types[0]
  const isWalkIn = checkedIn && current?.going !== 'yes'
  const answer: Attendance = {
    timestampLastModified: now,
    ...current,
    ...attendeeFields(database, userId),
    ...(isWalkIn && {going: 'yes', registrationTypeId: chosen?.id, timestampLastModified: now}),
    checkedIn,
    lastUpdatedAt: now,
    wasAdded: wasAddedBy(person.userId, userId, current),
  }
  database.write({
    [path]: answer,
    ...(isWalkIn && {
      ...listChange,
      [walkInPath]: {answer: current ?? undefined, registeredAt: now} satisfies WalkIn,
    }),
  })
  if (!checkedIn) {
    const hold = readHold(database, eventId, userId)
    // They pay only if they are checked in, and the host has checked in the wrong person.
    if (isEditor && hold?.place === 'late' && hold.charge && !hasEnded(event)) {
      postponePayment(database, {eventId, hold, userId})
    }
    return
  }
  storeMilestones(database, event, userId)
  for (const groupId of hostingGroupIds(event)) recordVisit(database, groupId, userId)
}

/** If the start is delayed by more than this, people who have already checked in go home. */
const longestDelay = 6 * HOUR

/**
 * Ends all check-ins if the event is postponed after people may have come. If it moves back, the new date was a
 * mistake, and they apply again.
 */
export function updateCheckIns(
  database: Database,
  {eventId = '', timestamp = 0}: EventRecord,
  {timestamp: formerStart = 0}: EventRecord,
) {
  if (timestamp === formerStart) return
  const now = Date.now()
  // People may have checked in before the start was delayed.
  const mayHaveCome = now > formerStart - longestDelay
  const isPostponed = mayHaveCome && timestamp > now + longestDelay
  const changes: Record<string, unknown> = {}
  const update = (path: string, {checkedIn, checkedInFor = -Infinity}: Attendance | Guest) => {
    const isBack = Math.abs(timestamp - checkedInFor) <= longestDelay
    if (isPostponed ? !checkedIn : !isBack) return
    changes[`${path}/checkedIn`] = isPostponed ? null : true
    changes[`${path}/checkedInFor`] = isPostponed ? formerStart : null
  }
  for (const [userId, answer] of Object.entries(readAttendance(database, eventId))) {
    const path = `eventAttendance/v2/${eventId}/${userId}`
    update(path, answer)
    for (const [id, guest] of Object.entries(answer.guests ?? {}))
      update(`${path}/guests/${id}`, guest)
  }
  if (Object.keys(changes).length === 0) return
  // Undoing a check-in on the new date keeps their registration.
  database.write({...changes, [walkInsPath(eventId)]: null})
}
