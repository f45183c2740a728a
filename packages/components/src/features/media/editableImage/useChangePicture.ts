import {useRef} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  type AssetUploadCallbacks,
  type PictureToUpload,
  useAssetUploader,
} from '@/model/media/upload/useAssetUploader'
import {useCropper} from '../crop/useCropper'
import {type PickedAsset, useImagePicker} from '../picker/useImagePicker'
import {EditableImageState} from './EditableImageState'
import {shrinkPicture} from './shrinkPicture'

type ChangePictureProps = Pick<AssetUploadCallbacks, 'onUploadComplete' | 'onUploadStart'> & {
  aspectRatio: number
  cropShape?: 'circle' | 'square'
  /** In pixels. Larger pictures are scaled down. */
  longestSide: number
  setState: (state: EditableImageState) => void
  /** Identifies the form field among others with the same storage folder. */
  slot: string
  storagePath: string
}

const {IDLE, UPLOAD_ERROR, UPLOADING} = EditableImageState

/** After this time, the form has received the new picture from its record. */
const recordUpdateTime = 2000

const toUpload = ({fileName, height, mimeType, uri, width}: PickedAsset): PictureToUpload => ({
  contentType: mimeType,
  fileName: fileName ?? '',
  height,
  localUri: uri,
  width,
})

/** Lets the user take or pick a new picture and uploads it. With several uploads, only the latest counts. */
export const useChangePicture = ({
  aspectRatio,
  cropShape,
  longestSide,
  onUploadComplete,
  onUploadStart,
  setState,
  slot,
  storagePath,
}: ChangePictureProps) => {
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)
  const picker = useImagePicker({
    allowsEditing: true,
    aspectRatio,
    context: 'EditableImage',
    cameraRecovery: {
      recoveryKey: `picture ${storagePath} ${slot} ${userId}`,
      onPhoto: photo => change(photo),
    },
    mediaTypes: ['images'],
    shape: cropShape === 'circle' ? 'oval' : 'rectangle',
  })
  const {crop, cropper} = useCropper({aspectRatio, cropShape})
  const latestId = useRef('')
  const uploadAsset = useAssetUploader({
    onUploadComplete: (picture, result) => {
      if (picture.photoId === latestId.current) onUploadComplete?.(picture, result)
    },
    storagePath,
  })

  /** Uploads the picture, or a copy that is still being made or downloaded. The form waits for both. */
  const upload = async (picture: PictureToUpload, copy = Promise.resolve(picture)) => {
    const photoId = randomUuid()
    const setStateIfLatest = (state: EditableImageState) => {
      if (latestId.current === photoId) setState(state)
    }
    latestId.current = photoId
    setState(UPLOADING)
    const running = copy.then(ready => uploadAsset({...ready, photoId}))
    onUploadStart?.({...picture, contentType: picture.contentType ?? '', photoId}, running)
    const {success} = await running
    if (success) setTimeout(() => setStateIfLatest(IDLE), recordUpdateTime)
    else setStateIfLatest(UPLOAD_ERROR)
  }

  const change = async (picked: PickedAsset | undefined) => {
    try {
      const cropped = picked && (await crop(picked))
      if (!cropped) {
        logger.logEvent(AnalyticsEvent.EditableImage_Cancel, {storagePath})
        setState(IDLE)
        return
      }
      await upload(toUpload(cropped), shrinkPicture(cropped, longestSide).then(toUpload))
    } catch (error) {
      logger.logError(error, 'error choosing image', {storagePath})
      setState(UPLOAD_ERROR)
    }
  }

  const pick = async (source: 'camera' | 'library') => {
    const launch = source === 'camera' ? picker.launchCamera : picker.launchImagePicker
    const [picked] = (await launch()) ?? []
    await change(picked)
  }

  return {cropper, pick, upload}
}
