import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'

/** Absent texts stay as they are. */
type TopicEdit = {
  /** Nothing for a new one. */
  asRead?: Pick<ThreadRecord, 'heroImageUrl' | 'name' | 'notes'>
  communityId: string
  /** Empty for none. */
  imageUrl?: string
  logger: LoggingService
  name?: string
  notes?: string
  threadId: string
  threadType: string
  userId: string
}

/** Edits a topic that stands in its group's record; other topics are edited through the back end. */
export const FirebaseUpdateThread = ({
  asRead,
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
    asRead ? {heroImageUrl: asRead.heroImageUrl, name: asRead.name, notes: asRead.notes} : {},
  )
}
