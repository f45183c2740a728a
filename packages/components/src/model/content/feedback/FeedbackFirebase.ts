import {useQuery} from '@tanstack/react-query'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {HOUR, WEEK} from '@/model/time/durations'

export type FeedbackSubmission = {
  anonymous: boolean
  communityId: string
  eventId?: string
  /** Whether the organizers may show the words to others. */
  permissionToReuse: boolean
  /** from 1 to 5 */
  rating: number
  testimonialText: string
  userId: string
}

/** As the back end keeps it: nothing ties an anonymous one to its author. */
export type FeedbackRecord = Partial<FeedbackSubmission> & {
  createdAt?: number
  feedbackId?: string
  submitter?: {fullName?: string; photoUrl?: string}
  target?: {communityName?: string; eventName?: string; eventTimestamp?: number}
  type?: string
}

const read = async <Value>(path: string) =>
  (await FirebaseDatabase().ref(path).once('value')).val<Value>()

export const FeedbackFirebase = {
  GetUserEventFeedback: ({eventId, userId}: {eventId: string; userId: string}) =>
    read<FeedbackRecord>(databasePath`/eventFeedback/${eventId}/${userId}`),

  GetCommunityFeedback: ({communityId}: {communityId: string}) =>
    read<Record<string, FeedbackRecord>>(databasePath`/communityFeedback/${communityId}`),

  SubmitFeedback: (
    payload: {communityId: string; eventId?: string; feedback: FeedbackSubmission},
    logger: LoggingService,
  ) =>
    FirebaseFunctionsCallable({
      logger,
      name: 'feedback-submitFeedback',
      payload,
    }),
}

const lifetime = {gcTime: WEEK, staleTime: HOUR}

/** What the person has said of an event; null when they have said nothing. */
export const useUserEventFeedbackQuery = (eventId: string, userId: string) =>
  useQuery({
    ...lifetime,
    enabled: eventId !== '' && userId !== '',
    queryFn: () => FeedbackFirebase.GetUserEventFeedback({eventId, userId}),
    queryKey: ['eventFeedback', eventId, userId],
  })

/** Everything that a group's organizers were told. */
export const useCommunityFeedbackQuery = (communityId: string) =>
  useQuery({
    ...lifetime,
    enabled: communityId !== '',
    queryFn: () => FeedbackFirebase.GetCommunityFeedback({communityId}),
    queryKey: ['communityFeedback', communityId],
  })
