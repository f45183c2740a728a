import {MINUTE} from '@/model/time/durations'
import {
  eventEnd,
  EventCollaboratorStatus,
  type EventRecord,
  IsPositiveRsvp,
  RsvpStatus,
} from '../eventRecords'

/** The main action in the bar at the bottom of an event's page. */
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
  /** The user's card is charged on a later day, and they were told that they may cancel until then. */
  isBilledLater: boolean
  isHost: boolean
  /** Member of the event's group or of a co-hosting one. */
  isMemberOrCollabMember: boolean
  isWaitlisted: boolean
  /** Member of the event's own group. */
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

/** Picks the main action on the event page. Earlier checks take precedence. */
export const chooseEventAction = (facts: EventActionFacts): EventActionState => {
  const {checkedIn, event, going, isHost, isMemberOrCollabMember} = facts
  const hasCollaborators = Object.values(event.collaborators ?? {}).some(
    ({status}) => status === EventCollaboratorStatus.ACCEPTED,
  )
  const needsGroup = !!event.communityId && (event.requiresCommunitySignUp ?? true)
  // Registered users keep access even if their group has left the event.
  const needsToJoin = needsGroup && !isMemberOrCollabMember && going !== RsvpStatus.GOING
  const hasEnded = facts.now > eventEnd(event)
  const isRegistered = isHost || IsPositiveRsvp(going)

  if (needsToJoin && !facts.isInGroup && facts.requiresManualApprovalToJoin) {
    return EventActionState.REQUIRES_APPROVAL_TO_JOIN
  }
  // Registered members keep their place even if their paid membership has ended.
  if (needsToJoin && facts.requiresPaidMembership && !(facts.isInGroup && isRegistered)) {
    return EventActionState.REQUIRES_PAID_MEMBERSHIP
  }
  if (needsToJoin && hasCollaborators) return EventActionState.COLLAB
  // Users who may not register yet can't check in either.
  if (!facts.canRsvpNow && !isRegistered) return EventActionState.REQUIRES_PRIORITY_ACCESS
  // The user can cancel until the charge, even if the event now starts earlier. Check-in has its own button.
  if (facts.isBilledLater && going === RsvpStatus.GOING && !checkedIn) return EventActionState.IDLE
  if (isCheckInOpen(facts) && !checkedIn && !isHost) return EventActionState.CHECKIN_AVAILABLE
  const hasAttended = going === RsvpStatus.GOING || checkedIn
  if (hasAttended && hasEnded && !facts.isAdmin && hasCollaborators && !isHost) {
    return EventActionState.REVIEW_ATTENDED_COLLAB_EVENT
  }
  return EventActionState.IDLE
}
