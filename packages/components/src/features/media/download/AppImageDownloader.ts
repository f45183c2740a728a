import {Platform} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {openAppSettings} from '@/model/device/openAppSettings'
import {showSystemAlert} from '@/model/device/showSystemAlert'
import {deleteFromCache, downloadToCache, writeToCache} from '@/model/media/files/cacheFiles'
import {savePhoto} from '@/model/media/files/savePhoto'
import {GetExtensionForMimeType} from '@/model/media/mimeTypes'
import {t} from '@/translations/translate'
import type {ImageDownloader} from './ImageDownloaderContext'

type Logger = Pick<LoggingService, 'logError' | 'logEvent'>

/** Media that is still uploading from this device doesn't have to be downloaded. */
const isLocalUri = (uri: string) => !uri || uri === 'local' || /^(blob|file):/.test(uri)

/**
 * iOS needs a file extension to save to the photo library. Falls back to the content type's
 * subtype: "image/webp" → ".webp".
 */
const getExtension = (contentType: string) =>
  GetExtensionForMimeType(contentType) || (/\/(\w+)/.exec(contentType)?.[0].replace('/', '.') ?? '')

const fetchToCache = (uri: string, extension: string) =>
  uri.startsWith('data:') ? writeToCache(uri, extension) : downloadToCache(uri, extension)

export class AppImageDownloader implements ImageDownloader {
  private readonly logger: Logger

  constructor(logger: Logger) {
    this.logger = logger
  }

  deleteDownload: ImageDownloader['deleteDownload'] = localUri => deleteFromCache(localUri)

  download: ImageDownloader['download'] = async (
    imageUri,
    contentType,
    onSuccess,
    onError,
    {skipAddingToMedia = false} = {},
  ) => {
    if (isLocalUri(imageUri)) return undefined
    let localUri = ''
    try {
      // Old photos may have no type, but phones need an extension. Browsers find out the type themselves.
      const extension = getExtension(contentType) || Platform.select({default: '.jpg', web: ''})
      localUri = await fetchToCache(imageUri, extension)
      if (!skipAddingToMedia) await savePhoto(localUri, extension)
      onSuccess?.()
      return {localUri}
    } catch (error) {
      // On a full phone, each attempt would take up more of its storage.
      if (localUri) void deleteFromCache(localUri)
      const properties = {contentType, imageUri: getLoggableUri(imageUri)}
      this.logger.logError(error, 'failed to download image', properties)
      this.showFailureAlert()
      onError?.()
      return undefined
    }
  }

  private showFailureAlert() {
    const openSettings = () => {
      this.logger.logEvent(AnalyticsEvent.App_SystemSettings, {permission: 'media'})
      void openAppSettings()
    }
    showSystemAlert(t('shared:downloadPhotoFailed'), t('shared:downloadPhotoFailedBody'), [
      {text: t('shared:dismiss')},
      {onPress: openSettings, text: t('shared:settings')},
    ])
  }
}
