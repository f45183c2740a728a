import {useQueryClient} from '@tanstack/react-query'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import type {
  MediaAlbumReference,
  MediaAlbumResponse,
  MediaAlbumUploadSource,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {resolveMediaAlbumQueryKey} from '@/model/media/mediaAlbum/useMediaAlbumQuery'
import type {PickedAsset} from '../picker/useImagePicker'
import {usePickedAssetUploader} from '../upload/usePickedAssetUploader'
import {useAddMediaAlbumEntriesMutation} from './mediaAlbumMutations'
import {useMutatePendingMediaAlbumUpload} from './pendingMediaUploads'

type Batch = MediaAlbumReference & {
  assets: readonly PickedAsset[]
  uploadSource: MediaAlbumUploadSource
}

type BatchResult = (
  {status: 'fulfilled'; value: Pick<MediaAlbumResponse, 'album'> | null} | {status: 'rejected'}
)[]

const getErrorMessage = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** Uploads the picked files in parallel and adds each to the album as soon as its upload ends. */
export const useAddPickedMediaToAlbumMutation = ({
  context,
  entityId,
}: {
  context: string
  entityId: string
}) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const {mutateAsync: addEntries} = useAddMediaAlbumEntriesMutation()
  const {addPendingMediaUpload} = useMutatePendingMediaAlbumUpload()
  const upload = usePickedAssetUploader({context, storagePath: `mediaAlbum/${entityId}`})

  return async ({assets, uploadSource, ...reference}: Batch): Promise<BatchResult> => {
    const startedAt = await getServerTimestamp()
    const albumReference = {...reference, albumId: reference.albumId || entityId}
    const count = (type: string) => assets.filter(asset => asset.type === type).length
    const properties = {
      ...reference,
      context,
      numImages: count('image'),
      numItems: assets.length,
      numVideos: count('video'),
      totalFileSize: assets.reduce((sum, {fileSize = 0}) => sum + fileSize, 0),
      uploadSource,
    }

    const add = async (asset: PickedAsset, index: number): Promise<BatchResult[number]> => {
      const logged = {...properties, filename: asset.fileName, index}
      const fail = (errorType: string, errorMessage: string, mediaId?: string) => {
        const failure = {...logged, errorMessage, errorType, mediaId}
        logger.logEvent(AnalyticsEvent.MediaAlbum_Upload_Failed, failure)
        return {status: 'rejected'} as const
      }
      // Later files get a higher timestamp, which puts them first.
      const creationTimestamp = startedAt + index
      logger.logEvent(AnalyticsEvent.MediaAlbum_Upload_Started, logged)

      const uploaded = await upload(asset, {
        onUploadStart: uploadMetadata =>
          addPendingMediaUpload(albumReference.albumId, {
            creationTimestamp,
            uploadMetadata,
            uploadSource,
          }),
      }).catch(getErrorMessage)
      if (typeof uploaded === 'string') return fail('upload-failure', uploaded)
      const {uploadMetadata, uploadResponse} = uploaded
      if (!uploadResponse.success) {
        return fail('upload-failure', 'Upload response indicated failure')
      }
      const {mediaId} = uploadResponse
      try {
        const value = await addEntries({
          ...albumReference,
          media: [{...uploadResponse, creationTimestamp, thumbnail: uploadMetadata.thumbnail}],
          type: 'mediaAlbumEntries',
          uploadSource,
        })
        logger.logEvent(AnalyticsEvent.MediaAlbum_Upload_Success, {...logged, mediaId})
        return {status: 'fulfilled', value}
      } catch (error) {
        return fail('mutation-failure', getErrorMessage(error), mediaId)
      }
    }

    logger.logEvent(AnalyticsEvent.Media_Upload_BatchStarted, properties)
    try {
      const result = await Promise.all(assets.map(add))
      // Once for all, because a large album takes long to load.
      void queryClient.invalidateQueries({queryKey: resolveMediaAlbumQueryKey(albumReference)})
      const numSuccess = result.filter(({status}) => status === 'fulfilled').length
      logger.logEvent(AnalyticsEvent.Media_Upload_BatchSettled, {
        ...properties,
        numFailed: assets.length - numSuccess,
        numSuccess,
      })
      return result
    } catch (error) {
      const errorMessage = getErrorMessage(error)
      logger.logEvent(AnalyticsEvent.Media_Upload_BatchFailed, {...properties, errorMessage})
      throw error
    }
  }
}
