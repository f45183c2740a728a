import {Linking} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {showSystemAlert} from '@/model/device/showSystemAlert'
import {deleteFromCache, downloadToCache, writeToCache} from '@/model/media/files/cacheFiles'
import {savePhoto} from '@/model/media/files/savePhoto'
import {GetExtensionForMimeType} from '@/model/media/mimeTypes'
import {t} from '@/translations/translate'
import type {ImageDownloader} from './ImageDownloaderContext'

type Logger = Pick<LoggingService, 'logError' | 'logEvent'>

/** Still on its way up from this device, which has it already. */
const isOfThisDevice = (uri: string) => !uri || uri === 'local' || /^(blob|file):/.test(uri)

/** An iPhone's library takes no file without an ending: "image/webp" gives one as well. */
const extensionOf = (contentType: string) =>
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
    if (isOfThisDevice(imageUri)) return undefined
    try {
      const extension = extensionOf(contentType)
      const localUri = await fetchToCache(imageUri, extension)
      if (!skipAddingToMedia) await savePhoto(localUri, extension)
      onSuccess?.()
      return {localUri}
    } catch (error) {
      const properties = {contentType, imageUri: getLoggableUri(imageUri)}
      this.logger.logError(error, 'failed to download image', properties)
      this.tellFailure()
      onError?.()
      return undefined
    }
  }

  private tellFailure() {
    const openSettings = () => {
      this.logger.logEvent(AnalyticsEvent.App_SystemSettings, {permission: 'media'})
      void Linking.openSettings()
    }
    showSystemAlert(t('shared:downloadPhotoFailed'), t('shared:downloadPhotoFailedBody'), [
      {text: t('shared:dismiss')},
      {onPress: openSettings, text: t('shared:settings')},
    ])
  }
}
