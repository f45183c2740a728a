import {DefaultPictures} from '@/config/settings'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {createKeyedQueue} from '@/model/data/createKeyedQueue'
import {createSessionCheck} from '@/model/data/database/Listeners'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import type {MediaMetadata} from '@/model/media/mediaRecords'
import type {UploadedMedia, UploadResult} from '@/model/media/upload/uploadRecords'
import {SendState} from '@/model/store/sendState'
import type {AppThunk} from '@/model/store/thunk'
import {ACTION_SET_CONTENT_SEND_STATE} from '@/model/store/uiActions'
import type {MessageMediaRecord, MessageRecord} from './chatRecords'
import {ACTION_ADD_MESSAGE_UNSORTED} from './threadsActions'
import {AllThreadMessagesSelector, type ThreadsRootState} from './threadsSelectors'
import {ThreadTypeUtils} from './threadTypes'

type Thumbnails = Record<string, MediaMetadata>

/** The fields that the sender sets. */
export type NewMessage = Omit<MessageRecord, 'createdAt' | 'deleted' | 'isLocal' | 'key' | 'source'>

type SendRequest = {
  communityId?: string
  contentId: string
  logger: LoggingService
  mediaThumbnails?: Thumbnails
  message: NewMessage
  /** The message's local timestamp, if it is already shown. */
  localTimestamp?: number
  threadId: string
}

/**
 * Returns a timestamp after all messages in the store. With a slow device clock, a reply would
 * otherwise appear above the message that it replies to.
 */
export const getTimestampAfterAll = (state: ThreadsRootState, threadId: string) => {
  let newest = 0
  for (const {createdAt = 0} of Object.values(AllThreadMessagesSelector(state)[threadId] ?? {})) {
    newest = Math.max(newest, createdAt)
  }
  return Math.max(Date.now(), newest + 1)
}

/**
 * Sends the messages of a chat one after another, so that they are stored in order. After 4 seconds
 * without a response, the next one is sent anyway.
 */
const enqueueSend = createKeyedQueue(4000)

/** Pending send calls by message id. */
const pendingCalls = new Map<string, Promise<unknown>>()

/**
 * Waits until a message that is being sent has been handled, and returns whether the back end may
 * have stored it. Queued messages return false: they aren't sent once they are removed from the
 * store.
 */
export const waitAndCheckStored = async (messageId: string) => {
  const response = pendingCalls.get(messageId)
  if (!response) return false
  return response.then(
    () => true,
    () => false,
  )
}

/** Shows the message immediately and sends it. Resending with the same id stores it only once. */
const send =
  ({
    communityId,
    contentId,
    logger,
    mediaThumbnails,
    message,
    localTimestamp,
    threadId,
  }: SendRequest): AppThunk<Promise<void>, ThreadsRootState> =>
  async (dispatch, getState) => {
    const setSendState = (sendState: SendState) =>
      dispatch(ACTION_SET_CONTENT_SEND_STATE({contentId, sendState}))
    dispatch(
      ACTION_ADD_MESSAGE_UNSORTED({
        incrementUnreadCount: false,
        isLocal: true,
        message: {
          ...message,
          createdAt: localTimestamp ?? getTimestampAfterAll(getState(), threadId),
        },
        messageId: contentId,
        threadId,
      }),
    )
    setSendState(SendState.STARTED)
    const isSameSession = createSessionCheck()
    const sendNow = async () => {
      // After a sign-out, the next user must not send the previous user's messages.
      if (!isSameSession()) return
      // The message was cleared while it was queued.
      if (!AllThreadMessagesSelector(getState())[threadId]?.[contentId]) return
      const response = FirebaseFunctionsCallable({
        logger,
        name: communityId === undefined ? 'chat-sendNewMessage' : 'threads-sendNewMessage',
        payload: {
          ...(communityId !== undefined && {communityId}),
          ...(mediaThumbnails && {mediaThumbnails}),
          message: {...message, createdAt: FirebaseServerTimestamp()},
          messageId: contentId,
          threadId,
        },
      })
      pendingCalls.set(contentId, response)
      await response.finally(() => pendingCalls.delete(contentId))
    }
    try {
      await enqueueSend(threadId, sendNow)
    } catch (error) {
      const shown = AllThreadMessagesSelector(getState())[threadId]?.[contentId]
      // If the stored message has arrived by listener, only the response was lost.
      if (!shown || shown.isLocal) {
        setSendState(SendState.ERROR)
        const place = communityId === undefined ? 'chat' : 'topic'
        logger.logError(error, `error adding message to ${place}`, {
          ...(communityId !== undefined && {communityId}),
          messageId: contentId,
          threadId,
        })
        throw error
      }
    }
    setSendState(SendState.SUCCESS)
  }

/** Sends a message to a topic or to a group's announcements. */
export const FirebaseAddMessageToCommunityChat = (
  communityId: string,
  threadId: string,
  contentId: string,
  message: NewMessage,
  logger: LoggingService,
  mediaThumbnails?: Thumbnails,
) => send({communityId, contentId, logger, mediaThumbnails, message, threadId})

/** Sends a message to any other chat. */
export const FirebaseAddMessageToPrivateChat = (
  threadId: string,
  contentId: string,
  message: NewMessage,
  logger: LoggingService,
  mediaThumbnails?: Thumbnails,
) => send({contentId, logger, mediaThumbnails, message, threadId})

const isUploaded = (upload: UploadResult): upload is UploadedMedia => upload.success

/** A placeholder picture for older app versions, which only support one picture per message. */
const placeholder = (uploads: readonly UploadedMedia[]) => ({
  contentType: 'image/png',
  image: uploads.some(({contentType}) => contentType?.startsWith('video/'))
    ? DefaultPictures.updateForVideo
    : DefaultPictures.updateForImage,
  imageHeight: 233,
  imageWidth: 420,
})

export const ThreadsFirebase = {
  AddMediaToThread: ({
    communityId,
    logger,
    mediaThumbnails,
    messageId,
    ownerId,
    localTimestamp,
    threadId,
    threadType,
    uploadResponses,
  }: {
    communityId: string
    logger: LoggingService
    mediaThumbnails?: Thumbnails
    messageId: string
    ownerId: string
    localTimestamp?: number
    threadId: string
    threadType: string
    uploadResponses: readonly UploadResult[]
  }): AppThunk<Promise<void>, ThreadsRootState> => {
    const media = Object.fromEntries(
      uploadResponses.flatMap((upload, index): [string, MessageMediaRecord][] =>
        isUploaded(upload)
          ? [
              [
                upload.mediaId,
                {
                  contentType: upload.contentType ?? '',
                  dimensionsHeight: upload.height,
                  dimensionsWidth: upload.width,
                  order: index + 1,
                  ...(upload.storageProvider && {storageProvider: upload.storageProvider}),
                  url: upload.downloadUrl,
                },
              ],
            ]
          : [],
      ),
    )
    const sending = send({
      ...(!ThreadTypeUtils.UsesChatCollections(threadType) && {communityId}),
      contentId: messageId,
      logger,
      mediaThumbnails,
      message: {...placeholder(uploadResponses.filter(isUploaded)), media, ownerId},
      localTimestamp,
      threadId,
    })
    return dispatch =>
      dispatch(sending).catch((error: unknown) => {
        const properties = {communityId, messageId, threadId}
        logger.logError(error, 'error adding media to thread', properties)
        throw error
      })
  },
}
