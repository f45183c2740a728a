import {DefaultPictures} from '@/config/settings'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {createTurns} from '@/model/data/createTurns'
import {rememberSession} from '@/model/data/database/Listeners'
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

/** What the sender says of a message; the back end adds its own time. */
export type NewMessage = Omit<MessageRecord, 'createdAt' | 'deleted' | 'isLocal' | 'key' | 'source'>

type Sending = {
  communityId?: string
  contentId: string
  logger: LoggingService
  mediaThumbnails?: Thumbnails
  message: NewMessage
  /** Its time on this device, if it is shown already. */
  shownAt?: number
  threadId: string
}

/** Below all that is held: a slow clock would put an answer above what it answers. */
export const timeAtEnd = (state: ThreadsRootState, threadId: string) => {
  let newest = 0
  for (const {createdAt = 0} of Object.values(AllThreadMessagesSelector(state)[threadId] ?? {})) {
    newest = Math.max(newest, createdAt)
  }
  return Math.max(Date.now(), newest + 1)
}

/** What goes out in a chat is stored in the order of its sending, unless one hangs for some seconds. */
const sendInTurn = createTurns(4000)

/** The calls that may store a message any moment, by its id. */
const underway = new Map<string, Promise<unknown>>()

/**
 * Waits for the answer to a message that is on its way, and tells whether the back end may hold it. One
 * that waits for its turn, or for its pictures, does not go out any more once it is cleared.
 */
export const mayBeStored = async (messageId: string) => {
  const answer = underway.get(messageId)
  if (!answer) return false
  return answer.then(
    () => true,
    () => false,
  )
}

/** Shows the message at once and sends it. The same id may be sent again: it is stored once. */
const send =
  ({
    communityId,
    contentId,
    logger,
    mediaThumbnails,
    message,
    shownAt,
    threadId,
  }: Sending): AppThunk<Promise<void>, ThreadsRootState> =>
  async (dispatch, getState) => {
    const setSendState = (sendState: SendState) =>
      dispatch(ACTION_SET_CONTENT_SEND_STATE({contentId, sendState}))
    dispatch(
      ACTION_ADD_MESSAGE_UNSORTED({
        incrementUnreadCount: false,
        isLocal: true,
        message: {...message, createdAt: shownAt ?? timeAtEnd(getState(), threadId)},
        messageId: contentId,
        threadId,
      }),
    )
    setSendState(SendState.STARTED)
    const isSameSession = rememberSession()
    const sendNow = async () => {
      // The next person must not send what the last one has written.
      if (!isSameSession()) return
      // Cleared while it waited.
      if (!AllThreadMessagesSelector(getState())[threadId]?.[contentId]) return
      const answer = FirebaseFunctionsCallable({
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
      underway.set(contentId, answer)
      await answer.finally(() => underway.delete(contentId))
    }
    try {
      await sendInTurn(threadId, sendNow)
    } catch (error) {
      const shown = AllThreadMessagesSelector(getState())[threadId]?.[contentId]
      // Only the answer was lost: the stored message has arrived.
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

/** To a topic, or to the announcements of a group. */
export const FirebaseAddMessageToCommunityChat = (
  communityId: string,
  threadId: string,
  contentId: string,
  message: NewMessage,
  logger: LoggingService,
  mediaThumbnails?: Thumbnails,
) => send({communityId, contentId, logger, mediaThumbnails, message, threadId})

/** To a chat that is kept under its own id. */
export const FirebaseAddMessageToPrivateChat = (
  threadId: string,
  contentId: string,
  message: NewMessage,
  logger: LoggingService,
  mediaThumbnails?: Thumbnails,
) => send({contentId, logger, mediaThumbnails, message, threadId})

const isUploaded = (upload: UploadResult): upload is UploadedMedia => upload.success

/** What older versions of the app show, which know of one picture a message only. */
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
    shownAt,
    threadId,
    threadType,
    uploadResponses,
  }: {
    communityId: string
    logger: LoggingService
    mediaThumbnails?: Thumbnails
    messageId: string
    ownerId: string
    shownAt?: number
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
      shownAt,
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
