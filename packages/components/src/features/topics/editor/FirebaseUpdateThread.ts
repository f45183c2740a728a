import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'

/** Undefined fields stay unchanged. */
type TopicEdit = {
  /** The values that the edit is based on, to detect conflicts; undefined for a new topic. */
  baseValues?: Pick<ThreadRecord, 'heroImageUrl' | 'name' | 'notes'>
  communityId: string
  /** '' removes the image. */
  imageUrl?: string
  logger: LoggingService
  name?: string
  notes?: string
  threadId: string
  threadType: string
  userId: string
}

/** Updates a public topic in the database. Private topics are updated with `FirebaseUpdateGroupChat`. */
export const FirebaseUpdateThread = ({
  baseValues,
  communityId,
  imageUrl,
  logger,
  name,
  notes,
  threadId,
  threadType,
  userId,
}: TopicEdit) => {
  logger.logEvent(AnalyticsEvent.CHAT_EDIT_SUBMIT, {threadId, threadType})
  return writeIfUnchanged(
    databasePath`/communities/${communityId}/communityThreads/${threadId}`,
    {
      heroImageUrl: imageUrl,
      lastUpdateTimestamp: FirebaseServerTimestamp(),
      lastUpdateUserId: userId,
      name,
      notes,
    },
    baseValues
      ? {heroImageUrl: baseValues.heroImageUrl, name: baseValues.name, notes: baseValues.notes}
      : {},
  )
}
