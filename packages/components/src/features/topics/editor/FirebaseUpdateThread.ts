import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'

/** Absent texts stay as they are. */
type TopicEdit = {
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
  return writeWhileConnected(() =>
    FirebaseDatabase()
      .ref(databasePath`/communities/${communityId}/communityThreads/${threadId}`)
      .update({
        heroImageUrl: imageUrl,
        lastUpdateTimestamp: FirebaseServerTimestamp(),
        lastUpdateUserId: userId,
        name,
        notes,
      }),
  )
}
