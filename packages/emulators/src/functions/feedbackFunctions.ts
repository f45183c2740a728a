import {isRecord} from '../checks.ts'
import {HOUR} from '../durations.ts'
import {hostingGroupIds, hostIds, readEvent} from '../events/eventRecords.ts'
import {isMemberOrAttendee} from '../events/eventRights.ts'
import {FunctionError} from '../FunctionError.ts'
import {newKey} from '../ids.ts'
import {notifyOfFeedback} from '../notifications/notifyOfMembers.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import {displayName, memberFields, readSettings} from '../records/people.ts'
import {readId, readNumber, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {requireGroup} from './groups/requireGroup.ts'

const maxTextLength = 500

type FeedbackInput = {
  anonymous: boolean
  permissionToReuse: boolean
  rating: number
  testimonialText: string
}

function readFeedback(payload: Payload): FeedbackInput {
  const feedback = isRecord(payload.feedback) ? payload.feedback : {}
  const rating = readNumber(feedback, 'rating')
  const testimonialText = readText(feedback, 'testimonialText')
  if (![1, 2, 3, 4, 5].includes(rating) || testimonialText.length > maxTextLength) {
    throw new FunctionError(
      'invalid-argument',
      'The rating is not between 1 and 5, or the text is too long',
    )
  }
  return {
    anonymous: feedback.anonymous === true,
    permissionToReuse: feedback.permissionToReuse === true,
    rating,
    testimonialText,
  }
}

/** Checks that the user was a member or a guest, and returns the event if the payload has one. */
function requireParticipant(
  payload: Payload,
  {world: {database}}: Call,
  groupId: string,
  userId: string,
) {
  if (!payload.eventId) {
    // Users who have just left are also asked for feedback.
    const belongs =
      findMember(database, groupId, userId) !== null ||
      database.read(`communityAlumni/${groupId}/${userId}`) !== null
    if (!belongs)
      throw new FunctionError('permission-denied', 'Only for current and former members')
    return null
  }
  const eventId = readId(payload, 'eventId')
  const event = readEvent(database, eventId)
  if (!event || event.isDraft || !hostingGroupIds(event).includes(groupId)) {
    throw new FunctionError('not-found', 'The group has no such event')
  }
  // Hosts can't rate their own event.
  if (!isMemberOrAttendee(database, eventId, event, userId) || hostIds(event).includes(userId)) {
    throw new FunctionError('permission-denied', 'Only for guests of the event')
  }
  return event
}

/** Ignores a call that is repeated after a lost response. Later, the same feedback counts as new. */
const isDuplicate = (
  previous: (FeedbackInput & {createdAt: number}) | null,
  input: FeedbackInput,
) =>
  previous !== null &&
  Date.now() - previous.createdAt < HOUR &&
  previous.anonymous === input.anonymous &&
  previous.permissionToReuse === input.permissionToReuse &&
  previous.rating === input.rating &&
  previous.testimonialText === input.testimonialText

export const feedbackFunctions = {
  'feedback-submitFeedback': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const input = readFeedback(payload)
    const event = requireParticipant(payload, call, groupId, userId)
    const eventId = event ? readId(payload, 'eventId') : ''
    // Only the user can read the record that links them to their feedback.
    const ownPath = eventId
      ? `eventFeedback/${eventId}/${userId}`
      : `groupFeedback/${groupId}/${userId}`
    const previous = database.read<FeedbackInput & {createdAt: number}>(ownPath)
    if (isDuplicate(previous, input)) return null

    // Another device may not know yet that the user has given feedback. Organizers get both texts.
    const feedbackId = newKey()
    const settings = readSettings(database, userId)
    const record = {
      ...input,
      communityId: groupId,
      createdAt: Date.now(),
      eventId: eventId || undefined,
      feedbackId,
      target: {
        communityName: readGroup(database, groupId)?.communityName,
        eventName: event?.name,
        eventTimestamp: event?.timestamp,
      },
      type: eventId ? 'event' : 'community',
    }
    database.write({
      [`communityFeedback/${groupId}/${feedbackId}`]: {
        ...record,
        ...(input.anonymous
          ? {userId: 'anonymous'}
          : {
              submitter: {
                fullName: displayName(settings),
                photoUrl: memberFields(settings).profilePhotoUrl,
              },
              userId,
            }),
      },
      [ownPath]: {...record, userId},
    })
    notifyOfFeedback(call.world, groupId, userId)
    return null
  },
} satisfies Callables
