import {MINUTE} from '@/model/time/durations'
import {eventEnd, type EventRecord, IsPositiveRsvp, RsvpStatus} from '../eventRecords'

/** The one thing that the bar under an event offers its viewer. */
export const EventActionState = {
  CHECKIN_AVAILABLE: 'checkinAvailable',
  COLLAB: 'collab',
  IDLE: 'idle',
  REQUIRES_APPROVAL_TO_JOIN: 'requiresApprovalToJoin',
  REQUIRES_PAID_MEMBERSHIP: 'requiresPaidMembership',
  REQUIRES_PRIORITY_ACCESS: 'requiresPriorityAccess',
  REVIEW_ATTENDED_COLLAB_EVENT: 'reviewAttendedCollabEvent',
} as const
export type EventActionState = (typeof EventActionState)[keyof typeof EventActionState]

export const checkInLead = 30 * MINUTE

export type EventActionFacts = {
  canRsvpNow: boolean
  checkedIn: boolean
  event: EventRecord
  going: RsvpStatus
  hasWaitlist: boolean
  isAdmin: boolean
  /** Their card is charged on a later day: until then they were told that they may cancel. */
  isBilledLater: boolean
  isHost: boolean
  /** Of the event's group, or of another one that holds it too. */
  isMemberOrCollabMember: boolean
  isWaitlisted: boolean
  /** Has joined the event's own group. */
  isInGroup: boolean
  now: number
  requiresManualApprovalToJoin: boolean
  requiresPaidMembership: boolean
}

const isCheckInOpen = ({event, going, hasWaitlist, isWaitlisted, now}: EventActionFacts) =>
  !!event.timestamp &&
  !isWaitlisted &&
  !(hasWaitlist && going !== RsvpStatus.GOING) &&
  now >= event.timestamp - checkInLead

/** The first state whose time has come. */
export const chooseEventAction = (facts: EventActionFacts): EventActionState => {
  const {checkedIn, event, going, isHost, isMemberOrCollabMember} = facts
  const hasCollaborators = Object.keys(event.collaborators ?? {}).length > 0
  const needsGroup = !!event.communityId && (event.requiresCommunitySignUp ?? true)
  // Whoever is registered, and may have paid, finds that first, also when their group no longer takes part.
  const needsToJoin = needsGroup && !isMemberOrCollabMember && going !== RsvpStatus.GOING
  const hasEnded = facts.now > eventEnd(event)
  const isRegistered = isHost || IsPositiveRsvp(going)

  if (needsToJoin && !facts.isInGroup && facts.requiresManualApprovalToJoin) {
    return EventActionState.REQUIRES_APPROVAL_TO_JOIN
  }
  // Who has a place already keeps it, though their membership is over.
  if (needsToJoin && facts.requiresPaidMembership && !(facts.isInGroup && isRegistered)) {
    return EventActionState.REQUIRES_PAID_MEMBERSHIP
  }
  if (needsToJoin && hasCollaborators) return EventActionState.COLLAB
  // Who may not register yet can't come in by the door either.
  if (!facts.canRsvpNow && !isRegistered) return EventActionState.REQUIRES_PRIORITY_ACCESS
  // Also when the event was moved to before that day; checking in has a button of its own.
  if (facts.isBilledLater && going === RsvpStatus.GOING && !checkedIn) return EventActionState.IDLE
  if (isCheckInOpen(facts) && !checkedIn && !isHost) return EventActionState.CHECKIN_AVAILABLE
  const hasAttended = going === RsvpStatus.GOING || checkedIn
  if (hasAttended && hasEnded && !facts.isAdmin && hasCollaborators && !isHost) {
    return EventActionState.REVIEW_ATTENDED_COLLAB_EVENT
  }
  return EventActionState.IDLE
}
