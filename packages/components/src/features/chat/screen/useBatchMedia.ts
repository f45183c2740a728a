import {useState} from 'react'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {randomUuid} from '../../analytics/randomUuid'
import {listenerCleanUps} from '../../data/Listeners'
import type {MediaMetadata} from '../../media/mediaRecords'
import type {UploadResult} from '../../media/upload/uploadRecords'
import {useAppDispatch} from '../../store/useAppDispatch'
import type {MessageMediaRecord} from '../chatRecords'
import {ThreadsFirebase} from '../sendMessage'
import {ACTION_ADD_MESSAGE_UNSORTED} from '../threadsActions'

type Place = {communityId: string; threadId: string; threadType: string; userId: string}

/** Several pictures and videos as one message, and the stills of the videos among them. */
export const useBatchMedia = ({communityId, threadId, threadType, userId}: Place) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const [thumbnails] = useState(() => new Map<string, MediaMetadata>())

  const send = async (messageId: string, uploads: readonly Promise<UploadResult>[]) => {
    const cleanUps = listenerCleanUps()
    const settled = await Promise.allSettled(uploads)
    // The next person must not send what the last one has picked.
    if (listenerCleanUps() !== cleanUps) return
    const failures = settled.filter(upload => upload.status === 'rejected')
    for (const {reason} of failures) {
      logger.logWarning(reason, 'single media failed to upload', {messageId, threadId})
    }
    const uploadResponses = settled.flatMap(upload =>
      upload.status === 'fulfilled' && upload.value.success ? [upload.value] : [],
    )
    if (uploadResponses.length === 0) return
    const found = uploadResponses.flatMap(({mediaId}) => {
      const thumbnail = thumbnails.get(mediaId)
      return thumbnail ? [[mediaId, thumbnail] as const] : []
    })
    await dispatch(
      ThreadsFirebase.AddMediaToThread({
        communityId,
        logger,
        mediaThumbnails: Object.fromEntries(found),
        messageId,
        ownerId: userId,
        threadId,
        threadType,
        uploadResponses,
      }),
    )
  }

  return {
    getUploadThumbnail: ({mediaId}: {mediaId: string}) => thumbnails.get(mediaId),
    onBatchUploadMedia: (
      media: Record<string, MessageMediaRecord>,
      uploads: readonly Promise<UploadResult>[],
    ) => {
      const messageId = randomUuid()
      const contentTypes = Object.values(media).map(({contentType = ''}) => contentType)
      logger.logEvent(AnalyticsEvent.CHAT_NEW_IMAGE, {
        assetCount: contentTypes.length,
        assets: contentTypes,
        context: 'upload',
        messageId,
        threadId,
        threadType,
      })
      dispatch(
        ACTION_ADD_MESSAGE_UNSORTED({
          isLocal: true,
          message: {createdAt: Date.now(), media, ownerId: userId},
          messageId,
          threadId,
        }),
      )
      // Its own cells tell of a failure.
      send(messageId, uploads).catch(() => undefined)
    },
    setUploadThumbnail: ({mediaId, thumbnail}: {mediaId: string; thumbnail?: MediaMetadata}) => {
      if (thumbnail) thumbnails.set(mediaId, thumbnail)
      else thumbnails.delete(mediaId)
    },
  }
}
