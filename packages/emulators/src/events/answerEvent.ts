import type {Database} from '../database/Database.ts'
import {findTrialEnd} from '../payments/freeTrial.ts'
import {listFreeGuests} from '../payments/events/freePlaces.ts'
import {joinGroupWithPlan, isLive, readSubscription} from '../payments/memberships.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import {readGroup} from '../records/groups.ts'
import {isUnpaid, listUnsignedWaivers} from '../records/admission.ts'
import {findMember, isBanned} from '../records/membership.ts'
import {isGroupInactive} from '../records/inactiveGroups.ts'
import {hasSettings} from '../records/people.ts'
import type {Person} from '../signIn/Accounts.ts'
import {hostingGroupIds, hostIds, readAnswer, walkInsPath, wasAddedBy} from './eventRecords.ts'
import type {Attendance, EventRecord, Going, Guest} from './eventRecords.ts'
import {canEditEvent, canReadEvent, mayRegister} from './eventRights.ts'
import {scheduleGreeting} from './scheduleGreeting.ts'
import {classifyMessage} from './attendeeNotes.ts'
import {countFreePlaces, isReserved, listTypes, offeredTypes, partySize} from './places.ts'
import type {ListedType} from './places.ts'
import {isBilled, isPaidFor, readEventPayment} from './prices.ts'
import {
  attendeeFields,
  buildPendingEventsTimestamp,
  buildPendingEventsTimestampsOfGroups,
} from './saveEvent.ts'

type AnswerRequest = {
  going: Going
  /** null removes a guest; guests that are not listed stay */
  guests?: Record<string, Guest | null>
  message?: string
  registrationTypeId?: string
  userId: string
}

/** Why an RSVP was refused. The app shows a message for each of these codes. */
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
  current: Attendance | null,
  isEditor: boolean,
) => {
  const eventId = event.eventId ?? ''
  const types = (
    isEditor ? listTypes(event) : offeredTypes(database, eventId, event, userId)
  ).filter(type => type.goingStatus === going)
  const wanted = registrationTypeId || (current?.going === going && current.registrationTypeId)
  return wanted ? types.find(({id}) => id === wanted) : types[0]
}

/**
 * Whether the user joins the group with their RSVP: they are in none of the hosting groups, and the event
 * doesn't take guests.
 */
const joinsByRegistering = (database: Database, event: EventRecord, userId: string) =>
  !!event.communityId &&
  event.requiresCommunitySignUp !== false &&
  !hostingGroupIds(event).some(groupId => findMember(database, groupId, userId))

/**
 * What the user still has to do before taking part: pay for their membership, or sign the group's waivers.
 */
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
  // Users sign waivers themselves, so nobody else's RSVP for them requires one.
  if (byUserId !== userId) return null
  return listUnsignedWaivers(database, communityId, userId).length > 0 ? 'waiver-required' : null
}

/** Why the user can't join the event's group with their RSVP. */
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
  current: Record<string, Guest> = {},
  changes: Record<string, Guest | null> = {},
): Record<string, Guest> => {
  const guests: Record<string, Guest> = {}
  for (const guestId of new Set([...Object.keys(current), ...Object.keys(changes)])) {
    const change = changes[guestId]
    if (change !== null) {
      const {fullName, order} = {...current[guestId], ...change}
      guests[guestId] = {...current[guestId], fullName, order}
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
  /** the database writes */
  changes: Record<string, unknown>
  /** Part of the party still has to be paid for. */
  isUnpaid: boolean
  /** the group that the user joins with this RSVP */
  joinsGroupId: string
  type: ListedType
}

/** Checks a user's RSVP. Returns the changes that it makes, or why it is refused. */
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
  // Users who may no longer register can still withdraw.
  if (going && !mayRegister(database, eventId, event, {byUserId: person.userId, userId})) {
    return 'no-access'
  }
  const path = `eventAttendance/v2/${eventId}/${userId}`
  const current = readAnswer(database, eventId, userId)
  const now = Date.now()
  const answersInvitation = current?.going === 'invited' && going !== 'invited'
  // The user's devices reload their events. Paid places of deleted accounts stay on the hosts' list.
  const isChangedByHost = userId !== person.userId && hasSettings(database, userId)
  const pendingEventsChanges = {
    ...((answersInvitation || isChangedByHost) &&
      buildPendingEventsTimestamp(database, `userSettings/${userId}`)),
    ...(answersInvitation && buildPendingEventsTimestampsOfGroups(database, event)),
  }

  const payment = readEventPayment(database, event, userId)
  // Charged attendees can neither withdraw nor change their party, since they would get no refund. Hosts can
  // remove them.
  const isOwed = payment?.status === 'scheduled' || payment?.status === 'error'
  const isCheckedInUnpaid = current?.checkedIn === true && isOwed
  const isCharged = !isEditor && (isCheckedInUnpaid || isBilled(event, payment))
  if (going === '') {
    if (isCharged) return 'already-paid'
    const remainingAnswer: Attendance = current?.hosting
      ? {...current, going, lastUpdatedAt: now}
      : {}
    return {
      answer: remainingAnswer,
      changes: {...pendingEventsChanges, [path]: current?.hosting ? remainingAnswer : null},
      isUnpaid: false,
      joinsGroupId: '',
      type: {goingStatus: '', id: ''},
    }
  }

  const type = chooseType(database, event, request, current, isEditor)
  if (!type) return 'registration-closed'
  const note =
    message === undefined ? null : classifyMessage(database, event, {text: message, userId})
  const isSameChoice = current?.going === going && current.registrationTypeId === type.id
  // The hosts may stop allowing guests while the user enters one.
  const isNewGuest = ([id, guest]: [string, Guest | null]) => guest && !current?.guests?.[id]
  if (!type.guestSettings && Object.entries(request.guests ?? {}).some(isNewGuest)) {
    return 'too-many-guests'
  }
  // Registered guests stay, unless the user changes the ticket.
  const mayCome = (id: string) => !!type.guestSettings || (isSameChoice && !!current.guests?.[id])
  const guests = Object.fromEntries(
    Object.entries(mergeGuests(current?.guests, request.guests)).filter(([id]) => mayCome(id)),
  )
  const hasGrown = !isSameChoice || partySize({guests}) > partySize(current)
  const answer: Attendance = {
    ...current,
    ...attendeeFields(database, userId),
    going,
    guests,
    message: note ? note.message : current?.message,
    registrationTypeId: type.id,
    // The party keeps its place on the waitlist unless it grows or changes its ticket.
    timestampLastModified: hasGrown ? now : current.timestampLastModified,
    wasAdded: wasAddedBy(person.userId, userId, current),
  }
  if (isCharged && current && !isSameParty(current, answer)) return 'already-paid'
  // Only whole parties are refunded, so a paid guest can't be removed alone.
  const isPaidGuest = (id: string) =>
    payment?.status === 'paid' && Boolean(payment.guestPrices?.[id]?.priceInCents)
  const losesGuest = Object.keys(current?.guests ?? {}).some(
    id => !answer.guests?.[id] && isPaidGuest(id),
  )
  if (losesGuest) return 'already-paid'
  // Hosts register others, and themselves, without payment.
  const isAddedByHost = isEditor && (userId !== person.userId || hostIds(event).includes(userId))
  if (hasGrown && !isEditor) {
    const mostGuests = Math.min(
      type.guestSettings?.max || Infinity,
      // The waitlist is served in order: a party that is too large for the event would block all others.
      (event.attendanceCapacity || Infinity) - 1,
    )
    if (partySize(answer) - 1 > mostGuests) return 'too-many-guests'
    const placesLeft = countFreePlaces(database, eventId, type, userId) ?? Infinity
    if (going === 'yes' && (type.closed || placesLeft === 0)) return 'registration-closed'
    if (going === 'yes' && partySize(answer) > placesLeft) return 'too-many-guests'
    if (going === 'yes' && current?.going !== 'yes' && isReserved(database, event, userId)) {
      return 'priority-access-required'
    }
  }
  if (hasGrown && going !== 'no' && !isEditor) {
    const requirement = findMissingRequirement(database, event, {byUserId: person.userId, userId})
    if (requirement) return requirement
  }
  // Registered users keep their place even if they have left the group, or theirs has left the event.
  const staysRegistered = going === 'yes' && current?.going === 'yes'
  const joins =
    going !== 'no' && !staysRegistered && !isEditor && joinsByRegistering(database, event, userId)
  const joinsGroupId = joins ? (event.communityId ?? '') : ''
  // Accounts with the claim `sb` join groups only by request.
  if (joinsGroupId && person.claims.sb) return 'approval-required'
  const joinObstacle = joinsGroupId && findJoinObstacle(database, joinsGroupId, userId)
  if (joinObstacle) return joinObstacle

  const hasNewPeople = !isSameChoice || Object.keys(guests).some(id => !current.guests?.[id])
  return {
    answer,
    changes: {
      ...pendingEventsChanges,
      ...note?.changes,
      [path]: {...answer, lastUpdatedAt: now},
      // They stay registered if a host undoes their check-in.
      [`${walkInsPath(eventId)}/${userId}`]: null,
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

/** Stores a user's RSVP, or returns why it is refused. */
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
    joinGroupWithPlan(database, joinsGroupId, request.userId, {changes, skipsOnboarding: true})
    scheduleGreeting(database, joinsGroupId, request.userId)
  } else database.write(changes)
  return null
}
