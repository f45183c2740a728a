import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {ThreadTypeUtils} from './threadTypes'

const sentDeletions = new Set<string>()

/** The Firebase client reports deletions of this device before the back end has accepted them. */
export const isDeletionOfThisDevice = (deletionId: string) => sentDeletions.has(deletionId)

const FirebasePrivateChatScopedDeletion = (threadId: string, messageId: string, ownerId: string) =>
  writeWhileConnected(() => {
    const list = databasePath`/deletions/privateChatScoped/${threadId}`
    const deletionId = FirebaseDatabase().ref(list).makeChildKey()
    sentDeletions.add(deletionId)
    return FirebaseDatabase()
      .ref(list + databasePath`/${deletionId}`)
      .set({messageId, ownerId, timestamp: FirebaseServerTimestamp()})
  })

/**
 * Deletes a message for everybody. The caller removes it from the store; other devices have
 * listeners.
 */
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
    logger,
    name: 'api-remove',
    payload: {communityId, messageId, ownerId, threadId, type: 'message'},
  })
}
