import {Keyboard} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {GetExtensionForMimeType, GetMimeTypeFromDataUri, MimeTypeForExtension} from '../mimeTypes'
import {UploadImageWithContentType} from './UploadImageWithContentType'
import type {UploadMetadata, UploadResult} from './uploadRecords'

export type AssetUploadCallbacks = {
  /** Called after every attempt, successful or not. */
  onUploadAtemptFinished?: () => void
  /** Also called if the upload has failed, which the result shows. */
  onUploadComplete?: (picture: UploadMetadata, result: UploadResult) => void
  onUploadStart?: (picture: UploadMetadata, upload: Promise<UploadResult>) => void
}

export type PictureToUpload = {
  /** For images whose type can't be derived from their name or URI. */
  contentType?: string
  fileName: string
  height: number
  localUri: string
  /** The media id; generated if absent. */
  photoId?: string
  width: number
}

/** Returns a function that uploads an image into a folder of Firebase Storage and never rejects. */
export const useAssetUploader = ({
  onUploadAtemptFinished,
  onUploadComplete,
  onUploadStart,
  storagePath,
}: AssetUploadCallbacks & {storagePath: string}) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()

  return async (picture: PictureToUpload): Promise<UploadResult> => {
    const {fileName, height, localUri, photoId = randomUuid(), width} = picture
    const contentType =
      GetMimeTypeFromDataUri(localUri) ||
      picture.contentType ||
      MimeTypeForExtension(fileName) ||
      MimeTypeForExtension(localUri)
    const metadata = {contentType, height, localUri, photoId, width}
    const logged = {...metadata, localUri: getLoggableUri(localUri)}
    Keyboard.dismiss()
    try {
      const upload = dispatch(
        UploadImageWithContentType({
          contentType,
          fileName: photoId + GetExtensionForMimeType(contentType),
          height,
          localUri,
          logger,
          mediaId: photoId,
          storagePath,
          width,
        }),
      )
      onUploadStart?.(metadata, upload)
      const result = await upload
      if (result.success) {
        logger.logEvent(AnalyticsEvent.EditableImage_UploadSuccess, {...logged, storagePath})
      }
      onUploadComplete?.(metadata, result)
      return result
    } catch (error) {
      const uploadMetadata = JSON.stringify(logged)
      logger.logError(error, 'error uploading image', {storagePath, uploadMetadata})
      return {success: false}
    } finally {
      onUploadAtemptFinished?.()
    }
  }
}
