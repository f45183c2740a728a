import type {Database} from '../database/Database.ts'
import {joinGroup, readGroup} from '../records/groups.ts'
import {findMember, isBanned} from '../records/membership.ts'
import type {Person} from '../signIn/Accounts.ts'
import {holdingGroupIds, hostIds, readAnswer} from './eventRecords.ts'
import type {Attendance, EventRecord, Going, Guest} from './eventRecords.ts'
import {canEditEvent, canReadEvent} from './eventRights.ts'
import {hasRoom, isReserved, listTypes, offeredTypes, partySize} from './places.ts'
import {isPaidFor} from './prices.ts'
import {attendeeFields, markPending} from './saveEvent.ts'

export type AnswerRequest = {
  going: Going
  /** null takes a guest away; those not named stay */
  guests?: Record<string, Guest | null>
  message?: string
  registrationTypeId?: string
  userId: string
}

/** Why an answer was not taken. The app tells people by these words. */
export type Refusal =
  | 'approval-required'
  | 'event-canceled'
  | 'group-full'
  | 'no-access'
  | 'payment-required'
  | 'priority-access-required'
  | 'registration-closed'
  | 'too-many-guests'

const chooseType = (
  database: Database,
  event: EventRecord,
  {going, registrationTypeId, userId}: AnswerRequest,
  known: Attendance | null,
  isEditor: boolean,
) => {
  const eventId = event.eventId ?? ''
  const types = (
    isEditor ? listTypes(event) : offeredTypes(database, eventId, event, userId)
  ).filter(type => type.goingStatus === going)
  const wanted = registrationTypeId || (known?.going === going && known.registrationTypeId)
  return wanted ? types.find(({id}) => id === wanted) : types[0]
}

/** Outsiders join the group with the event, unless it takes guests or its door is closed. */
function enterGroup(database: Database, event: EventRecord, userId: string): Refusal | null {
  const {communityId, requiresCommunitySignUp = true} = event
  if (!communityId || !requiresCommunitySignUp) return null
  if (holdingGroupIds(event).some(groupId => findMember(database, groupId, userId))) return null
  if (isBanned(database, communityId, userId)) return 'no-access'
  const profile = readGroup(database, communityId)
  if (profile?.isGroupFull) return 'group-full'
  if (profile?.newMemberApprovalPolicy === 'manual') return 'approval-required'
  joinGroup(database, communityId, userId)
  return null
}

const keepGuests = (
  known: Record<string, Guest> = {},
  changes: Record<string, Guest | null> = {},
): Record<string, Guest> => {
  const guests: Record<string, Guest> = {}
  for (const guestId of new Set([...Object.keys(known), ...Object.keys(changes)])) {
    const change = changes[guestId]
    if (change !== null) {
      const {fullName, order} = {...known[guestId], ...change}
      guests[guestId] = {...known[guestId], fullName, order}
    }
  }
  return guests
}

/** Takes one person's answer to an event, or tells why not. */
export function answerEvent(
  database: Database,
  event: EventRecord,
  request: AnswerRequest,
  person: Person,
): Refusal | null {
  const eventId = event.eventId ?? ''
  const {going, message, userId} = request
  const isEditor = canEditEvent(database, event, person)
  if (event.canceled) return 'event-canceled'
  if (!isEditor && !canReadEvent(database, eventId, event, person)) return 'no-access'
  const path = `eventAttendance/v2/${eventId}/${userId}`
  const known = readAnswer(database, eventId, userId)
  const now = Date.now()
  const answersInvitation = known?.going === 'invited' && going !== 'invited'
  const marks = answersInvitation
    ? {
        ...markPending(database, `userSettings/${userId}`),
        ...(event.communityId && markPending(database, `communityProfiles/${event.communityId}`)),
      }
    : {}

  if (going === '') {
    const rest = known?.hosting && {...known, going, lastUpdatedAt: now}
    database.write({...marks, [path]: rest || null})
    return null
  }

  const type = chooseType(database, event, request, known, isEditor)
  if (!type) return 'registration-closed'
  const answer: Attendance = {
    ...known,
    ...attendeeFields(database, userId),
    going,
    guests: type.guestSettings ? keepGuests(known?.guests, request.guests) : {},
    message: message ?? known?.message,
    registrationTypeId: type.id,
  }
  const isSameChoice = known?.going === going && known.registrationTypeId === type.id
  const hasGrown = !isSameChoice || partySize(answer) > partySize(known)
  // Hosts put people in at the door, themselves included.
  const isAtTheDoor = isEditor && (userId !== person.userId || hostIds(event).includes(userId))
  if (hasGrown && !isEditor) {
    if (partySize(answer) - 1 > (type.guestSettings?.max || Infinity)) return 'too-many-guests'
    if (going === 'yes' && !hasRoom(database, eventId, type, answer, userId)) {
      return 'registration-closed'
    }
    if (going === 'yes' && known?.going !== 'yes' && isReserved(database, event, userId)) {
      return 'priority-access-required'
    }
  }
  if (hasGrown && going === 'yes' && !isAtTheDoor) {
    if (!isPaidFor(database, {answer, event, type, userId})) return 'payment-required'
  }
  const closedDoor = going === 'no' || isEditor ? null : enterGroup(database, event, userId)
  if (closedDoor) return closedDoor

  const addsGuests = Object.keys(answer.guests ?? {}).some(id => !known?.guests?.[id])
  // Notes and repeated answers keep the place in the queue.
  const since = isSameChoice && !addsGuests ? known.timestampLastModified : now
  database.write({
    ...marks,
    [path]: {...answer, lastUpdatedAt: now, timestampLastModified: since},
  })
  return null
}
