import {useContext, useState} from 'react'
import {Keyboard} from 'react-native'
import type {PickedAsset} from '@/features/media/picker/useImagePicker'
import {useImagePicker} from '@/features/media/picker/useImagePicker'
import {resolveContentType} from '@/features/media/upload/usePickedAssetUploader'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ThreadsFirebase} from '@/model/chat/sendMessage'
import {createSessionCheck} from '@/model/data/database/Listeners'
import {AllocateUploadMediaId} from '@/model/media/upload/AllocateUploadMediaId'
import {useImageUploader} from '@/model/media/upload/ImageUploaderContext'
import {usePickedAssetThumbnailResolver} from '@/model/media/upload/usePickedAssetThumbnailResolver'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {threadMediaFolder} from './threadMediaFolder'

/** Sends photos and videos from the camera immediately, as separate messages. The draft stays. */
export const useCameraPost = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {uploadImage} = useImageUploader()
  const resolveThumbnail = usePickedAssetThumbnailResolver()
  const {communityId, setUploadThumbnail, threadId, threadType, userId} =
    useContext(ChatScreenContext)
  const [isBusy, setIsBusy] = useState(false)
  const {launchCamera} = useImagePicker({
    context: 'ChatFeatures',
    cameraRecovery: {
      recoveryKey: `chat ${threadId} ${userId}`,
      onPhoto: photo => postFirstAsset([photo]),
    },
  })

  const post = async ({fileName, height, mimeType, uri, width}: PickedAsset) => {
    const isSameSession = createSessionCheck()
    const contentType = resolveContentType({localUri: fileName || uri, mimeType})
    const {mediaId, storageProvider} = await AllocateUploadMediaId()
    const loggingParams = {context: 'ChatFeatures-fromCamera', mediaId}
    const thumbnail = await resolveThumbnail({contentType, loggingParams, uri})
    const isPhoto = !contentType.startsWith('video')
    setUploadThumbnail({mediaId, thumbnail: isPhoto ? {url: uri} : thumbnail})
    const picture = {contentType, height, localUri: uri, photoId: mediaId, width}
    Keyboard.dismiss()
    const folder = threadMediaFolder({communityId, threadId, threadType})
    const upload = await dispatch(uploadImage(folder, picture, {storageProvider}))
    // If the user has signed out meanwhile, the next user must not send this.
    if (!isSameSession()) return
    if (!upload.success) throw new Error('The upload failed')
    const messageId = randomUuid()
    const message = {
      communityId,
      logger,
      ...(thumbnail && {mediaThumbnails: {[mediaId]: thumbnail}}),
      messageId,
      ownerId: userId,
      threadId,
      threadType,
      uploadResponses: [upload],
    }
    // The message shows the failure itself.
    dispatch(ThreadsFirebase.AddMediaToThread(message)).catch(() => undefined)
    logger.logEvent(AnalyticsEvent.CHAT_NEW_IMAGE, {
      assetCount: 1,
      assets: [contentType],
      context: 'camera',
      messageId,
      threadId,
      threadType,
    })
  }

  const postFirstAsset = async ([asset]: PickedAsset[]) => {
    try {
      if (asset) await post(asset)
    } catch {
      showSnackbar({text: t('chats:cameraFailed'), variant: 'danger'})
    }
  }

  const takePicture = async (mediaTypes?: ('images' | 'videos')[]) => {
    setIsBusy(true)
    await postFirstAsset((await launchCamera(mediaTypes)) ?? [])
    setIsBusy(false)
  }
  return {isBusy, takePicture}
}
