import {type QueryClient, useQuery} from '@tanstack/react-query'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {HOUR, WEEK} from '@/model/time/durations'

export type FeedbackSubmission = {
  anonymous: boolean
  communityId: string
  eventId?: string
  /** Whether organizers may publish the text. */
  permissionToReuse: boolean
  /** From 1 to 5. */
  rating: number
  testimonialText: string
  userId: string
}

/** Feedback as stored. Anonymous feedback contains nothing that identifies its author. */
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

/** The user's feedback on an event; null if there is none. */
export const useUserEventFeedbackQuery = (eventId: string, userId: string) =>
  useQuery({
    ...lifetime,
    enabled: eventId !== '' && userId !== '',
    queryFn: () => FeedbackFirebase.GetUserEventFeedback({eventId, userId}),
    queryKey: ['eventFeedback', eventId, userId],
  })

/** All feedback that a group's organizers have received. */
export const useCommunityFeedbackQuery = (communityId: string) =>
  useQuery({
    ...lifetime,
    enabled: communityId !== '',
    queryFn: () => FeedbackFirebase.GetCommunityFeedback({communityId}),
    queryKey: ['communityFeedback', communityId],
  })

/** Call it when there is new feedback from members. */
export const InvalidateCommunityFeedback = (queryClient: QueryClient) =>
  queryClient.invalidateQueries({queryKey: ['communityFeedback']})
