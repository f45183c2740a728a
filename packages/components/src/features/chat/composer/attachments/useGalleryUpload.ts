import {useContext, useState} from 'react'
import {type PickedAsset, useImagePicker} from '@/features/media/picker/useImagePicker'
import {usePickedAssetUploader} from '@/features/media/upload/usePickedAssetUploader'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import type {UploadMetadata, UploadResult} from '@/model/media/upload/uploadRecords'
import {threadMediaFolder} from './threadMediaFolder'

const getBatchProperties = (assets: readonly PickedAsset[]) => {
  const count = (type: string) => assets.filter(asset => asset.type === type).length
  return {
    context: 'ChatFeatures',
    numImages: count('image'),
    numItems: assets.length,
    numVideos: count('video'),
    totalFileSize: assets.reduce((sum, {fileSize = 0}) => sum + fileSize, 0),
  }
}

/** Uploads photos and videos from the device's gallery while the user is still writing. */
export const useGalleryUpload = (
  onUploadStart: (metadata: UploadMetadata, upload: Promise<UploadResult>) => void,
) => {
  const logger = useLoggingService()
  const {communityId, setUploadThumbnail, threadId, threadType} = useContext(ChatScreenContext)
  const {launchImagePicker} = useImagePicker({context: 'ChatFeatures', multiple: true})
  const uploadAsset = usePickedAssetUploader({
    context: 'ChatFeatures-fromPhotos',
    storagePath: threadMediaFolder({communityId, threadId, threadType}),
  })
  const [isBusy, setIsBusy] = useState(false)

  const upload = async (assets: readonly PickedAsset[]) => {
    const batch = getBatchProperties(assets)
    logger.logEvent(AnalyticsEvent.Media_Upload_BatchStarted, batch)
    const outcomes = await Promise.allSettled(
      assets.map(asset =>
        uploadAsset(asset, {onThumbnailComplete: setUploadThumbnail, onUploadStart}),
      ),
    )
    const numSuccess = outcomes.filter(
      outcome => outcome.status === 'fulfilled' && outcome.value.uploadResponse.success,
    ).length
    logger.logEvent(AnalyticsEvent.Media_Upload_BatchSettled, {
      ...batch,
      numFailed: batch.numItems - numSuccess,
      numSuccess,
    })
  }

  const pickFromGallery = async () => {
    setIsBusy(true)
    const assets = await launchImagePicker()
    if (assets.length > 0) await upload(assets)
    setIsBusy(false)
  }
  return {isBusy, pickFromGallery}
}
