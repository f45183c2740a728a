/*
 * Lists who may read events and the records around them; no client writes here. Rules with an
 * event in the path load it through eventAllows and leave the decision to eventRights, while lists
 * of a group depend on the user's role. Separate rules for "$user" let people read their own entry
 * even when the whole list is closed to them.
 */
import type {Database} from '../database/Database.ts'
import {readEvent} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {canEditEvent, canReadAttendance, canReadEvent} from '../events/eventRights.ts'
import {isAdmitted} from '../records/admission.ts'
import {readPermissions} from '../records/membership.ts'
import type {Person} from '../signIn/Accounts.ts'
import {anyOf, leader, member, nobody, self, type AccessRule, type Condition} from './conditions.ts'

type EventCheck = (
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) => boolean

/** Applies a check to the event in the path. */
const eventAllows =
  (check: EventCheck): Condition =>
  ({ids: {event: eventId = ''}, person, world: {database}}) => {
    const event = readEvent(database, eventId)
    // An event that doesn't exist is refused to everybody, including its former host.
    return event !== null && check(database, eventId, event, person)
  }

/**
 * Drops the event id, which canEditEvent doesn't take.
 */
const editor = eventAllows((database, _eventId, event, person) =>
  canEditEvent(database, event, person),
)
/**
 * The permission alone isn't enough: the person also has to be admitted to the group. A permission
 * that isn't set counts as refused.
 */
const eventsWriter: Condition = ({group, person, world}) =>
  person !== null &&
  isAdmitted(world.database, group, person.userId) &&
  readPermissions(world.database, group, person.userId).eventsWrite === true

/** Nobody writes these paths directly: clients change events through callables. */
export const eventAccess: readonly AccessRule[] = [
  ['events/v2/$event', eventAllows(canReadEvent), nobody],
  ['eventAttendance/v2/$event', eventAllows(canReadAttendance), nobody],
  ['eventAttendance/v2/$event/$user', self, nobody],
  ['eventNotes/$event', editor, nobody],
  ['eventNotes/$event/$user', self, nobody],
  ['eventReadAcls/$user/$event', self, nobody],
  ['communityEvents/$group', member, nobody],
  ['communityDraftEvents|communityCollabInvites/$group', anyOf(leader, eventsWriter), nobody],
  ['stripe/eventPayments/$group/$event', editor, nobody],
]
