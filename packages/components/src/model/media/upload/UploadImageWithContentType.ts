import type {LoggingService} from '@/model/analytics/LoggingService'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {Listeners} from '@/model/data/database/Listeners'
import {FirebaseStorage} from '@/model/data/FirebaseStorage'
import {SendState} from '@/model/store/sendState'
import type {AppThunk} from '@/model/store/thunk'
import {
  ActionPendingUploadFinished,
  ActionPendingUploadProgress,
  ActionPendingUploadStarted,
} from '@/model/store/uiActions'
import {deleteFromCache} from '../files/cacheFiles'
import {runningUploads} from './runningUploads'
import type {UploadResult} from './uploadRecords'
import {stripLocation} from './stripLocation'

export type UploadRequest = {
  /** Empty if unknown. */
  contentType: string
  fileName: string
  height: number
  /** A local file or a data URL. */
  localUri: string
  logger: Pick<LoggingService, 'logError'>
  /** Also the upload's id in the store. */
  mediaId: string
  /** The folder in Firebase Storage. */
  storagePath: string
  storageProvider?: string
  width: number
}

/** Uploads a photo or video. Never rejects: errors are reported by the result and the upload's state. */
export const UploadImageWithContentType =
  (request: UploadRequest): AppThunk<Promise<UploadResult>> =>
  async dispatch => {
    const {contentType, fileName, height, localUri, mediaId, storagePath, width} = request
    const {logger, storageProvider} = request
    const {signal, ...upload} = trackUpload(mediaId)
    const finish = (sendState: SendState) => {
      upload.end()
      dispatch(ActionPendingUploadFinished({sendState, uploadId: mediaId}))
    }
    let percent = 0
    let copy = ''
    const reportProgress = (sent: number, total: number) => {
      const reached = Math.floor((100 * sent) / total)
      // The client reports progress ten times a second, but screens show whole percentages.
      if (!(reached > percent)) return
      percent = reached
      dispatch(ActionPendingUploadProgress({progressPercent: percent / 100, uploadId: mediaId}))
    }

    runningUploads.add(mediaId)
    try {
      if (!localUri) throw new Error('localUri is required')
      dispatch(ActionPendingUploadStarted({uploadId: mediaId}))
      const file = FirebaseStorage().ref(storagePath, fileName)
      const address = await stripLocation(localUri, contentType)
      if (address !== localUri) copy = address
      if (signal.aborted) return {success: false}
      const isTypeNeeded = contentType !== '' && !localUri.startsWith('data:')
      const stored = await file.put(address, {
        metadata: {
          cacheControl: 'public, max-age=604800, immutable',
          customMetadata: {imageHeight: String(height), imageWidth: String(width)},
          ...(isTypeNeeded && {contentType}),
        },
        onProgress: reportProgress,
        signal,
      })
      const downloadUrl = await file.getDownloadURL()
      finish(SendState.SUCCESS)
      return {
        contentType,
        downloadUrl,
        height,
        mediaId,
        storageBucket: stored.bucket,
        storagePath: stored.fullPath || stored.name,
        storageProvider: 'firebase',
        success: true,
        width,
      }
    } catch (error) {
      // The user has signed out, which has already reset the upload's state.
      if (signal.aborted) return {success: false}
      logger.logError(error, 'error uploading media file', {
        contentType,
        fileName,
        height,
        localUri: getLoggableUri(localUri),
        mediaId,
        storagePath,
        storageProvider,
        width,
      })
      finish(SendState.ERROR)
      return {success: false}
    } finally {
      runningUploads.delete(mediaId)
      if (copy) void deleteFromCache(copy)
    }
  }

/** Registers the upload among the listeners, so that signing out cancels it. */
const trackUpload = (mediaId: string) => {
  const control = new AbortController()
  Listeners.MEDIA_UPLOADS[mediaId] = {off: () => control.abort()}
  return {end: () => delete Listeners.MEDIA_UPLOADS[mediaId], signal: control.signal}
}
