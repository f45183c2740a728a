import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {ThreadTypeUtils} from './threadTypes'

const FirebasePrivateChatScopedDeletion = (threadId: string, messageId: string, ownerId: string) =>
  writeWhileConnected(() =>
    FirebaseDatabase()
      .ref(databasePath`/deletions/privateChatScoped/${threadId}`)
      .push({messageId, ownerId, timestamp: FirebaseServerTimestamp()}),
  )

/** Every device that holds the message hears of it. */
export const FirebaseRemoveMessage = async ({
  communityId,
  logger,
  messageId,
  ownerId,
  threadId,
  threadType,
}: {
  communityId: string
  logger: LoggingService
  messageId: string
  ownerId: string
  threadId: string
  threadType: string
}) => {
  if (ThreadTypeUtils.UsesChatCollections(threadType)) {
    await FirebasePrivateChatScopedDeletion(threadId, messageId, ownerId)
    return
  }
  await FirebaseFunctionsCallable({
    isRepeatable: true,
    logger,
    name: 'api-remove',
    payload: {communityId, messageId, ownerId, threadId, type: 'message'},
  })
}
