import {
  type ImagePickerAsset,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  UIImagePickerPreferredAssetRepresentationMode,
  VideoExportPreset,
} from 'expo-image-picker'
import {useEffect, useEffectEvent} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {withSystemWindow} from '@/model/device/systemWindows'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {forgetAsker, noteAsker, takeLatePhoto} from './cameraRecovery'

export type PickedAsset = ImagePickerAsset

type PickerProps = {
  /** Lets the phone's picker crop the picture. */
  allowsEditing?: boolean
  /** Width to height of what it may cut out; iPhones always cut squares. */
  aspectRatio?: number
  /** Names the caller in analytics. */
  context: string
  mediaTypes?: ('images' | 'videos')[]
  multiple?: boolean
  /** For what the camera took after the phone had ended the app behind it. */
  cameraRecovery?: {
    /** Tells the place that asks from all others, also after a new start. */
    recoveryKey: string
    onPhoto: (photo: PickedAsset) => unknown
  }
  shape?: 'oval' | 'rectangle'
}

const longestVideo = 600

const isDrawing = ({fileName, mimeType, uri}: PickedAsset) =>
  mimeType === 'image/svg+xml' || /\.svg$/i.test(fileName ?? '') || uri.startsWith('data:image/svg')

/**
 * A broken picture has no size, and phones draw none that is made of lines: they would stand blank in
 * everybody's album.
 */
const isReadable = (asset: PickedAsset) =>
  asset.type !== 'image' || ((asset.height > 0 || asset.width > 0) && !isDrawing(asset))

const describe = (error: unknown) => {
  const {code, message} = Object(error) as {code?: unknown; message?: unknown}
  return {
    code: typeof code === 'string' ? code : undefined,
    errorMessage: typeof message === 'string' ? message : 'unknown',
  }
}

/** Opens the phone's photo library or its camera. Failures are told here and pick nothing. */
export const useImagePicker = ({
  allowsEditing = false,
  aspectRatio,
  context,
  cameraRecovery: late,
  mediaTypes = ['images', 'videos'],
  multiple = false,
  shape = 'rectangle',
}: PickerProps) => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()

  /** The picker takes whole numbers only, and no field without a value. */
  const crop = {
    ...(aspectRatio && {aspect: [Math.round(aspectRatio * 100), 100] as [number, number]}),
    shape,
  }

  const takeLate = useEffectEvent(async () => {
    const photo = late && (await takeLatePhoto(late.recoveryKey))
    if (photo) await late.onPhoto(photo)
  })
  useEffect(() => {
    takeLate().catch(error => logger.logError(error, 'failed to take a late photo'))
  }, [logger])

  const openPicker = async (launch: () => Promise<ImagePickerResult>, asker?: string) => {
    // What comes from here on would pass for the photo that an earlier asker waits for.
    forgetAsker()
    if (asker) noteAsker(asker)
    try {
      return await withSystemWindow(launch)
    } finally {
      forgetAsker()
    }
  }

  const tellFailure = (error: unknown, source: 'album' | 'camera') => {
    logger.logError(error, `failed to load media from ${source}`, {code: describe(error).code})
    showSnackbar({
      header: t('shared:genericErrorShort'),
      text: t('shared:contactToSupport'),
      variant: 'danger',
    })
  }

  /** What is left out is told at once; `onLeftOut` is for callers whose own message would cover that. */
  const launchImagePicker = async (
    overrides?: {selectionLimit?: number},
    onLeftOut?: (text: string) => void,
  ): Promise<PickedAsset[]> => {
    const tellLeftOut = (text: string) => {
      showSnackbar({text, variant: 'danger'})
      onLeftOut?.(text)
    }
    const options = {
      allowsEditing: allowsEditing && !multiple,
      allowsMultipleSelection: multiple,
      // Nobody reads it, and it tells where a photo was taken.
      exif: false,
      mediaTypes,
      orderedSelection: multiple,
      preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Current,
      selectionLimit: multiple ? 9 : 1,
      videoMaxDuration: longestVideo,
      ...overrides,
    }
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
      // The pickers of browsers and older phones know no limit.
      if (assets && assets.length > picked.length) {
        tellLeftOut(t('shared:tooManyPicked', {limit: options.selectionLimit}))
      }
      const readable = picked.filter(isReadable)
      const unreadable = picked.length - readable.length
      if (unreadable) tellLeftOut(t('shared:unreadablePhotos', {count: unreadable}))
      return readable
    } catch (error) {
      logger.logEvent(AnalyticsEvent.Media_PickerOpenFailed, {context, ...describe(error)})
      tellFailure(error, 'album')
      return []
    }
  }

  /**
   * Nothing when the person lets nobody use the camera. Android's takes either photos or videos: where
   * it may be both, it takes photos.
   */
  const launchCamera = async (types = mediaTypes): Promise<PickedAsset[] | undefined> => {
    try {
      const {granted} = await requestCameraPermissionsAsync()
      if (!granted) {
        showSnackbar({
          autoDismissTimeoutMs: null,
          header: t('permissions:cameraDenied'),
          text: t('permissions:goToSettings'),
          variant: 'danger',
        })
        return undefined
      }
      const {assets} = await openPicker(
        () =>
          launchCameraAsync({
            ...crop,
            allowsEditing,
            mediaTypes: types,
            quality: 0.9,
            videoExportPreset: VideoExportPreset.HighestQuality,
            videoMaxDuration: longestVideo,
          }),
        late?.recoveryKey,
      )
      return assets ?? []
    } catch (error) {
      tellFailure(error, 'camera')
      return []
    }
  }

  return {launchCamera, launchImagePicker}
}
