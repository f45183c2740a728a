import {useState} from 'react'
import {useStore} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {MessageMediaRecord, MessageRecord} from '@/model/chat/chatRecords'
import {ThreadsFirebase, getTimestampAfterAll} from '@/model/chat/sendMessage'
import {ACTION_ADD_MESSAGE_UNSORTED} from '@/model/chat/threadsActions'
import {AllThreadMessagesSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import type {PendingMedia} from '@/model/chat/usePendingMedia'
import {createSessionCheck} from '@/model/data/database/Listeners'
import type {MediaMetadata} from '@/model/media/mediaRecords'
import {useAppDispatch} from '@/model/store/useAppDispatch'

type ThreadInfo = {communityId: string; threadId: string; threadType: string; userId: string}

/** The local file, shown until the uploaded one replaces it. */
const toLocalMedia = ({metadata}: PendingMedia): [string, MessageMediaRecord] => [
  metadata.photoId,
  {
    contentType: metadata.contentType,
    dimensionsHeight: metadata.height,
    dimensionsWidth: metadata.width,
    url: metadata.localUri,
  },
]

/** Ids of the messages that wait for their uploads. */
const uploadingMessages = new Set<string>()

/** Whether the app was closed during the uploads of a message that has no send state. */
export const wasUploadInterrupted = ({isLocal, key = ''}: MessageRecord) =>
  isLocal === true && !uploadingMessages.has(key)

/** Sends photos and videos as one message, and stores the thumbnails of its videos. */
export const useBatchMedia = ({communityId, threadId, threadType, userId}: ThreadInfo) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const store = useStore<ThreadsRootState>()
  const [thumbnails] = useState(() => new Map<string, MediaMetadata>())
  /** Shown also after the upload: the sender's device would otherwise download the photos again. */
  const [localPhotos] = useState(() => new Map<string, MediaMetadata>())

  const waitForUploads = async (messageId: string, media: readonly PendingMedia[]) => {
    const isSameSession = createSessionCheck()
    const settled = await Promise.allSettled(media.map(({upload}) => upload))
    // If the user has signed out meanwhile, the next user must not send these.
    if (!isSameSession()) return []
    return settled.flatMap(upload => {
      if (upload.status === 'fulfilled') return upload.value
      logger.logWarning(upload.reason, 'single media failed to upload', {messageId, threadId})
      return []
    })
  }

  const send = async (messageId: string, createdAt: number, media: readonly PendingMedia[]) => {
    const finished = media.flatMap(({result}) => result ?? [])
    // Without waiting for anything, so that finished uploads are sent before the text written with them.
    const isFinished = finished.length === media.length
    const uploads = isFinished ? finished : await waitForUploads(messageId, media)
    const uploadResponses = uploads.filter(upload => upload.success)
    if (uploadResponses.length === 0) return
    // The user has deleted the message during the upload.
    if (!AllThreadMessagesSelector(store.getState())[threadId]?.[messageId]) return
    const thumbnailEntries = uploadResponses.flatMap(({mediaId}) => {
      const thumbnail = thumbnails.get(mediaId)
      return thumbnail ? [[mediaId, thumbnail] as const] : []
    })
    await dispatch(
      ThreadsFirebase.AddMediaToThread({
        communityId,
        logger,
        mediaThumbnails: Object.fromEntries(thumbnailEntries),
        messageId,
        ownerId: userId,
        localTimestamp: createdAt,
        threadId,
        threadType,
        uploadResponses,
      }),
    )
  }

  return {
    getUploadThumbnail: ({mediaId}: {mediaId: string}) =>
      thumbnails.get(mediaId) ?? localPhotos.get(mediaId),
    onBatchUploadMedia: async (media: readonly PendingMedia[]) => {
      const messageId = randomUuid()
      const createdAt = getTimestampAfterAll(store.getState(), threadId)
      logger.logEvent(AnalyticsEvent.CHAT_NEW_IMAGE, {
        assetCount: media.length,
        assets: media.map(({metadata}) => metadata.contentType),
        context: 'upload',
        messageId,
        threadId,
        threadType,
      })
      for (const {metadata} of media) {
        const {contentType, localUri, photoId} = metadata
        if (!contentType.startsWith('video')) localPhotos.set(photoId, {url: localUri})
      }
      uploadingMessages.add(messageId)
      dispatch(
        ACTION_ADD_MESSAGE_UNSORTED({
          isLocal: true,
          message: {createdAt, media: Object.fromEntries(media.map(toLocalMedia)), ownerId: userId},
          messageId,
          threadId,
        }),
      )
      // The media cells show the failure.
      await send(messageId, createdAt, media).catch(() => undefined)
      uploadingMessages.delete(messageId)
    },
    setUploadThumbnail: ({mediaId, thumbnail}: {mediaId: string; thumbnail?: MediaMetadata}) => {
      if (thumbnail) thumbnails.set(mediaId, thumbnail)
      else thumbnails.delete(mediaId)
    },
  }
}
