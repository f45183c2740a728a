import {
  type ImagePickerAsset,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  UIImagePickerPreferredAssetRepresentationMode,
  VideoExportPreset,
} from 'expo-image-picker'
import {useEffect, useEffectEvent, useState} from 'react'
import {Platform} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {openAppSettings} from '@/model/device/openAppSettings'
import {systemClosingTime, withSystemWindow} from '@/model/device/systemWindows'
import {maxUploadBytes, maxUploadGigabytes} from '@/model/media/upload/uploadLimit'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {clearCameraRequest, recoverCameraCapture, storeCameraRequest} from './cameraRecovery'

export type PickedAsset = ImagePickerAsset

type PickerProps = {
  /** Enables cropping in the system's picker. */
  allowsEditing?: boolean
  /** Width divided by height of the crop area. iOS always crops squares. */
  aspectRatio?: number
  /** Names the caller in analytics. */
  context: string
  mediaTypes?: ('images' | 'videos')[]
  multiple?: boolean
  /** Restores a capture if Android killed the app while the camera was open. */
  cameraRecovery?: {
    /** Identifies the requesting field, even after a restart. */
    recoveryKey: string
    onPhoto: (photo: PickedAsset) => unknown
  }
  shape?: 'oval' | 'rectangle'
}

const maxVideoSeconds = 600

const isSvg = ({fileName, mimeType, uri}: PickedAsset) =>
  mimeType === 'image/svg+xml' || /\.svg$/i.test(fileName ?? '') || uri.startsWith('data:image/svg')

/** Broken images have no size, and iOS and Android can't render SVGs: both would be blank in the album. */
const isReadable = (asset: PickedAsset) =>
  asset.type !== 'image' || ((asset.height > 0 || asset.width > 0) && !isSvg(asset))

const getErrorProperties = (error: unknown) => {
  const {code, message} = Object(error) as {code?: unknown; message?: unknown}
  return {
    code: typeof code === 'string' ? code : undefined,
    errorMessage: typeof message === 'string' ? message : 'unknown',
  }
}

/** Opens the photo library or the camera. Errors show a snackbar and return no assets. */
export const useImagePicker = ({
  allowsEditing = false,
  aspectRatio,
  context,
  cameraRecovery: recovery,
  mediaTypes = ['images', 'videos'],
  multiple = false,
  shape = 'rectangle',
}: PickerProps) => {
  const logger = useLoggingService()
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [isPicking, setIsPicking] = useState(false)

  /** expo-image-picker accepts only integers, and no undefined fields. */
  const crop = {
    ...(aspectRatio && {aspect: [Math.round(aspectRatio * 100), 100] as [number, number]}),
    shape,
  }

  const recoverCapture = useEffectEvent(async () => {
    const photo = recovery && (await recoverCameraCapture(recovery.recoveryKey))
    if (photo) await recovery.onPhoto(photo)
  })
  useEffect(() => {
    recoverCapture().catch(error => logger.logError(error, 'failed to recover a camera capture'))
  }, [logger])

  const openPicker = async (launch: () => Promise<ImagePickerResult>, recoveryKey?: string) => {
    // Clears an earlier request: the files of this one would be mistaken for its result.
    clearCameraRequest()
    if (recoveryKey) storeCameraRequest(recoveryKey)
    try {
      return await withSystemWindow(launch, systemClosingTime)
    } finally {
      clearCameraRequest()
    }
  }

  const showFailure = (error: unknown, source: 'album' | 'camera') => {
    logger.logError(error, `failed to load media from ${source}`, {
      code: getErrorProperties(error).code,
    })
    showSnackbar({
      header: t('shared:genericErrorShort'),
      text: t('shared:contactToSupport'),
      variant: 'danger',
    })
  }

  const skipTooLarge = (assets: PickedAsset[], reportSkipped: (text: string) => void) => {
    const accepted = assets.filter(({fileSize}) => (fileSize ?? 0) <= maxUploadBytes)
    const count = assets.length - accepted.length
    if (count) reportSkipped(t('shared:filesTooLarge', {count, limit: maxUploadGigabytes}))
    return accepted
  }

  /**
   * Shows a snackbar for skipped files. Callers that show their own snackbar afterwards get the
   * text through `onSkipped`.
   */
  const launchImagePicker = async (
    overrides?: {selectionLimit?: number},
    onSkipped?: (text: string) => void,
  ): Promise<PickedAsset[]> => {
    const reportSkipped = (text: string) => {
      showSnackbar({text, variant: 'danger'})
      onSkipped?.(text)
    }
    const options = {
      allowsEditing: allowsEditing && !multiple,
      allowsMultipleSelection: multiple,
      // Not needed, and it contains the photo's location.
      exif: false,
      mediaTypes,
      orderedSelection: multiple,
      preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Current,
      selectionLimit: multiple ? 9 : 1,
      videoMaxDuration: maxVideoSeconds,
      ...overrides,
    }
    setIsPicking(true)
    try {
      logger.logEvent(AnalyticsEvent.Media_PickerOpenStarted, {context, ...options})
      const {assets, canceled} = await openPicker(() =>
        launchImageLibraryAsync({...options, ...crop}),
      )
      const picked = (assets ?? []).slice(0, options.selectionLimit || undefined)
      const count = (type: string) => picked.filter(asset => asset.type === type).length
      logger.logEvent(AnalyticsEvent.Media_PickerAssetsSelected, {
        canceled,
        context,
        numAssets: picked.length,
        numImages: count('image'),
        numVideos: count('video'),
      })
      for (const {assetId, duration, fileName, fileSize, height, type, uri, width} of picked) {
        logger.logEvent(AnalyticsEvent.Media_PickerAssetMetadataReady, {
          assetId,
          context,
          duration,
          fileName,
          fileSize,
          height,
          type,
          uriPreview: getLoggableUri(uri),
          width,
        })
      }
      // Browsers and older phones ignore `selectionLimit`.
      if (assets && assets.length > picked.length) {
        reportSkipped(t('shared:tooManyPicked', {limit: options.selectionLimit}))
      }
      const readable = picked.filter(isReadable)
      const unreadable = picked.length - readable.length
      if (unreadable) reportSkipped(t('shared:unreadablePhotos', {count: unreadable}))
      return skipTooLarge(readable, reportSkipped)
    } catch (error) {
      logger.logEvent(AnalyticsEvent.Media_PickerOpenFailed, {
        context,
        ...getErrorProperties(error),
      })
      showFailure(error, 'album')
      return []
    } finally {
      setIsPicking(false)
    }
  }

  /**
   * Returns undefined without camera permission. Android's camera captures either photos or videos;
   * with both types it captures photos.
   */
  const launchCamera = async (types = mediaTypes): Promise<PickedAsset[] | undefined> => {
    try {
      const {granted} = await requestCameraPermissionsAsync()
      if (!granted) {
        showSnackbar({
          autoDismissTimeoutMs: null,
          header: t('permissions:cameraDenied'),
          onPress: Platform.OS === 'web' ? undefined : () => void openAppSettings(),
          text: t('permissions:goToSettings'),
          variant: 'danger',
        })
        return undefined
      }
      // The message about missing access stays until it is closed.
      dispatchSnackbar({type: 'clearFailure'})
      const {assets} = await openPicker(
        () =>
          launchCameraAsync({
            ...crop,
            allowsEditing,
            mediaTypes: types,
            quality: 0.9,
            videoExportPreset: VideoExportPreset.HighestQuality,
            videoMaxDuration: maxVideoSeconds,
          }),
        recovery?.recoveryKey,
      )
      return skipTooLarge(assets ?? [], text => showSnackbar({text, variant: 'danger'}))
    } catch (error) {
      showFailure(error, 'camera')
      return []
    }
  }

  return {
    /** Also true while iOS loads the picked photos from iCloud, which starts after the picker has closed. */
    isPicking,
    launchCamera,
    launchImagePicker,
  }
}
