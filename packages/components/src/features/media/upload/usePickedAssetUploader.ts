import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import type {MediaMetadata} from '@/model/media/mediaRecords'
import {
  GetExtensionForMimeType,
  MimeTypeForDataUrl,
  MimeTypeForExtension,
} from '@/model/media/mimeTypes'
import {AllocateUploadMediaId} from '@/model/media/upload/AllocateUploadMediaId'
import {UploadImageWithContentType} from '@/model/media/upload/UploadImageWithContentType'
import type {UploadMetadata, UploadResult} from '@/model/media/upload/uploadRecords'
import {usePickedAssetThumbnailResolver} from '@/model/media/upload/usePickedAssetThumbnailResolver'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {PickedAsset} from '../picker/useImagePicker'

type Callbacks = {
  onThumbnailComplete?: (result: {mediaId: string; thumbnail: MediaMetadata}) => void
  /** Called when the upload has started and, for a video, its thumbnail is ready. */
  onUploadStart?: (metadata: UploadMetadata, upload: Promise<UploadResult>) => void
}

const failure = 'Upload response indicated failure'

/** The picker's type comes first, since a browser's blob URL has no file extension. */
export const resolveContentType = ({localUri, mimeType}: {localUri: string; mimeType?: string}) =>
  mimeType || MimeTypeForExtension(localUri) || MimeTypeForDataUrl(localUri)

/** Uploads a picked photo or video to a storage folder. */
export const usePickedAssetUploader = ({
  context,
  storagePath,
}: {
  context: string
  storagePath: string
}) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const resolveThumbnail = usePickedAssetThumbnailResolver()

  return async (asset: PickedAsset, {onThumbnailComplete, onUploadStart}: Callbacks = {}) => {
    const {duration, fileName, fileSize, height, mimeType, uri, width} = asset
    const contentType = resolveContentType({localUri: uri, mimeType})
    const properties = {
      contentType,
      context,
      duration,
      fileName: fileName ?? '',
      fileSize,
      height,
      width,
    }
    logger.logEvent(AnalyticsEvent.Media_Upload_Started, properties)
    try {
      const {mediaId, storageProvider} = await AllocateUploadMediaId()
      const extension = GetExtensionForMimeType(contentType)
      const upload = dispatch(
        UploadImageWithContentType({
          contentType,
          fileName: mediaId + extension,
          height,
          localUri: uri,
          logger,
          mediaId,
          storagePath,
          storageProvider,
          width,
        }),
      )
      const thumbnail = await resolveThumbnail({
        contentType,
        loggingParams: {
          ...properties,
          extension,
          mediaId,
          storagePath,
          storageProvider,
          uriPreview: getLoggableUri(uri),
        },
        uri,
      })
      if (thumbnail) onThumbnailComplete?.({mediaId, thumbnail})
      const uploadMetadata: UploadMetadata = {
        contentType,
        height,
        localUri: uri,
        photoId: mediaId,
        thumbnail,
        width,
      }
      onUploadStart?.(uploadMetadata, upload)
      const uploadResponse = await upload
      const {Media_Upload_Failed, Media_Upload_Success} = AnalyticsEvent
      const outcome = {...properties, storageProvider}
      if (uploadResponse.success) logger.logEvent(Media_Upload_Success, outcome)
      else logger.logEvent(Media_Upload_Failed, {...outcome, errorMessage: failure})
      return {uploadMetadata, uploadResponse}
    } catch (error) {
      const errorMessage = error instanceof Error ? error.message : String(error)
      logger.logEvent(AnalyticsEvent.Media_Upload_Failed, {...properties, errorMessage})
      logger.logError(error, 'Failed to upload asset', properties)
      throw error
    }
  }
}
