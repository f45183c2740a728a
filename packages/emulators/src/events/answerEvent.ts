import type {Database} from '../database/Database.ts'
import {findTrialEnd} from '../payments/freeTrial.ts'
import {listFreeGuests} from '../payments/events/freePlaces.ts'
import {joinGroupWithPlan, isLive, readSubscription} from '../payments/memberships.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import {readGroup} from '../records/groups.ts'
import {isUnpaid, listUnsigned} from '../records/admission.ts'
import {findMember, isBanned} from '../records/membership.ts'
import {isGroupInactive} from '../records/inactiveGroups.ts'
import type {Person} from '../signIn/Accounts.ts'
import {hostingGroupIds, hostIds, readAnswer} from './eventRecords.ts'
import type {Attendance, EventRecord, Going, Guest} from './eventRecords.ts'
import {canEditEvent, canReadEvent, mayRegister} from './eventRights.ts'
import {scheduleGreeting} from './scheduleGreeting.ts'
import {classifyMessage} from './attendeeNotes.ts'
import {hasRoom, isReserved, listTypes, offeredTypes, partySize} from './places.ts'
import type {ListedType} from './places.ts'
import {isBilled, isPaidFor, readEventPayment} from './prices.ts'
import {attendeeFields, touchPendingEvents, touchPendingEventsOfGroups} from './saveEvent.ts'

type AnswerRequest = {
  going: Going
  /** null takes a guest away; those not named stay */
  guests?: Record<string, Guest | null>
  message?: string
  registrationTypeId?: string
  userId: string
}

/** Why an answer was not taken. The app tells people by these words. */
export type Refusal =
  | 'already-paid'
  | 'approval-required'
  | 'event-canceled'
  | 'group-full'
  | 'membership-required'
  | 'no-access'
  | 'payment-required'
  | 'priority-access-required'
  | 'registration-closed'
  | 'too-many-guests'
  | 'waiver-required'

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

/** Outsiders join the group with the event, unless it takes guests. */
const comesFromOutside = (database: Database, event: EventRecord, userId: string) =>
  !!event.communityId &&
  event.requiresCommunitySignUp !== false &&
  !hostingGroupIds(event).some(groupId => findMember(database, groupId, userId))

/** What the group asks of its own members before they take part, as it does of those from outside. */
function findMissingRequirement(
  database: Database,
  event: EventRecord,
  {byUserId, userId}: {byUserId: string; userId: string},
): Refusal | null {
  const {communityId, requiresCommunitySignUp} = event
  if (!communityId) return null
  const own = hostingGroupIds(event).filter(groupId => findMember(database, groupId, userId))
  const isMembershipUnpaid =
    own.length > 0 && own.every(groupId => isUnpaid(database, groupId, userId))
  if (requiresCommunitySignUp !== false && isMembershipUnpaid) return 'membership-required'
  // Nobody signs for somebody else.
  if (byUserId !== userId) return null
  return listUnsigned(database, communityId, userId).length > 0 ? 'waiver-required' : null
}

/** What keeps somebody from joining a group on the way into one of its events. */
function findJoinObstacle(database: Database, groupId: string, userId: string): Refusal | null {
  if (isBanned(database, groupId, userId) || isGroupInactive(database, groupId)) return 'no-access'
  const profile = readGroup(database, groupId)
  if (profile?.isGroupFull) return 'group-full'
  if (profile?.newMemberApprovalPolicy === 'manual') return 'approval-required'
  const {active, membershipType} = readPaymentSettings(database, groupId)
  const asksForPlan =
    active && membershipType === 'required' && !isLive(readSubscription(database, groupId, userId))
  return asksForPlan && findTrialEnd(database, groupId, userId) <= Date.now()
    ? 'membership-required'
    : null
}

const mergeGuests = (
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

const isSameParty = (one: Attendance, other: Attendance) =>
  one.going === other.going &&
  one.registrationTypeId === other.registrationTypeId &&
  Object.keys(one.guests ?? {})
    .toSorted()
    .join() ===
    Object.keys(other.guests ?? {})
      .toSorted()
      .join()

export type AnswerPlan = {
  answer: Attendance
  /** what is to be written */
  changes: Record<string, unknown>
  /** Part of the party has not been paid for. */
  isUnpaid: boolean
  /** the group that the person joins with this answer */
  joinsGroupId: string
  type: ListedType
}

/** What one person's answer to an event would change, or why it can't be taken. */
export function planAnswer(
  database: Database,
  event: EventRecord,
  request: AnswerRequest,
  person: Person,
): AnswerPlan | Refusal {
  const eventId = event.eventId ?? ''
  const {going, message, userId} = request
  const isEditor = canEditEvent(database, event, person)
  if (event.canceled) return 'event-canceled'
  if (!isEditor && !canReadEvent(database, eventId, event, person)) return 'no-access'
  // Whoever is no longer welcome may still withdraw.
  if (going && !mayRegister(database, eventId, event, {byUserId: person.userId, userId})) {
    return 'no-access'
  }
  const path = `eventAttendance/v2/${eventId}/${userId}`
  const known = readAnswer(database, eventId, userId)
  const now = Date.now()
  const answersInvitation = known?.going === 'invited' && going !== 'invited'
  const pendingMarks = answersInvitation
    ? {
        ...touchPendingEvents(database, `userSettings/${userId}`),
        ...touchPendingEventsOfGroups(database, event),
      }
    : {}

  const payment = readEventPayment(database, event, userId)
  // What was charged is not given back: only hosts take somebody off the list.
  const isOwed = payment?.status === 'scheduled' || payment?.status === 'error'
  const isUsed = known?.checkedIn === true && isOwed
  const isCharged = !isEditor && (isUsed || isBilled(event, payment))
  if (going === '') {
    if (isCharged) return 'already-paid'
    const remainingAnswer: Attendance = known?.hosting ? {...known, going, lastUpdatedAt: now} : {}
    return {
      answer: remainingAnswer,
      changes: {...pendingMarks, [path]: known?.hosting ? remainingAnswer : null},
      isUnpaid: false,
      joinsGroupId: '',
      type: {goingStatus: '', id: ''},
    }
  }

  const type = chooseType(database, event, request, known, isEditor)
  if (!type) return 'registration-closed'
  const note =
    message === undefined ? null : classifyMessage(database, event, {text: message, userId})
  const guests = type.guestSettings ? mergeGuests(known?.guests, request.guests) : {}
  const isSameChoice = known?.going === going && known.registrationTypeId === type.id
  const hasGrown = !isSameChoice || partySize({guests}) > partySize(known)
  const answer: Attendance = {
    ...known,
    ...attendeeFields(database, userId),
    going,
    guests,
    message: note ? note.message : known?.message,
    registrationTypeId: type.id,
    // Whoever asks for no more room keeps the place in the queue, also with another guest.
    timestampLastModified: hasGrown ? now : known.timestampLastModified,
  }
  if (isCharged && known && !isSameParty(known, answer)) return 'already-paid'
  // Money goes back for a whole party alone.
  const isPaidGuest = (id: string) =>
    payment?.status === 'paid' && Boolean(payment.guestPrices?.[id]?.priceInCents)
  const losesGuest = Object.keys(known?.guests ?? {}).some(
    id => !answer.guests?.[id] && isPaidGuest(id),
  )
  if (losesGuest) return 'already-paid'
  // Hosts put people in at the door, themselves included.
  const isAddedByHost = isEditor && (userId !== person.userId || hostIds(event).includes(userId))
  if (hasGrown && !isEditor) {
    const mostGuests = Math.min(
      type.guestSettings?.max || Infinity,
      // First come, first served: everybody after a party that never fits would wait for good.
      (event.attendanceCapacity || Infinity) - 1,
    )
    if (partySize(answer) - 1 > mostGuests) return 'too-many-guests'
    const isTaken = type.closed || !hasRoom(database, eventId, type, answer, userId)
    if (going === 'yes' && isTaken) {
      return 'registration-closed'
    }
    if (going === 'yes' && known?.going !== 'yes' && isReserved(database, event, userId)) {
      return 'priority-access-required'
    }
  }
  if (hasGrown && going !== 'no' && !isEditor) {
    const requirement = findMissingRequirement(database, event, {byUserId: person.userId, userId})
    if (requirement) return requirement
  }
  const joins = going !== 'no' && !isEditor && comesFromOutside(database, event, userId)
  const joinsGroupId = joins ? (event.communityId ?? '') : ''
  // Some accounts join groups by asking alone.
  if (joinsGroupId && person.claims.sb) return 'approval-required'
  const joinObstacle = joinsGroupId && findJoinObstacle(database, joinsGroupId, userId)
  if (joinObstacle) return joinObstacle

  const hasNewPeople = !isSameChoice || Object.keys(guests).some(id => !known.guests?.[id])
  return {
    answer,
    changes: {
      ...pendingMarks,
      ...note?.changes,
      [path]: {...answer, lastUpdatedAt: now},
    },
    isUnpaid:
      hasNewPeople &&
      going === 'yes' &&
      !isAddedByHost &&
      !isPaidFor(database, {answer, event, type, userId}),
    joinsGroupId,
    type,
  }
}

/** Takes one person's answer to an event, or tells why not. */
export function answerEvent(
  database: Database,
  event: EventRecord,
  request: AnswerRequest,
  person: Person,
): Refusal | null {
  const plan = planAnswer(database, event, request, person)
  if (typeof plan === 'string') return plan
  if (plan.isUnpaid) return 'payment-required'
  const {answer, joinsGroupId} = plan
  const changes = {
    ...plan.changes,
    ...listFreeGuests(database, event, {answer, userId: request.userId}),
  }
  if (joinsGroupId) {
    joinGroupWithPlan(database, joinsGroupId, request.userId, {changes, isWelcomed: true})
    scheduleGreeting(database, joinsGroupId, request.userId)
  } else database.write(changes)
  return null
}
