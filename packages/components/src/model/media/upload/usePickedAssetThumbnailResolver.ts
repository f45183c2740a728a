import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {EventProperties} from '@/model/analytics/eventProperties'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {MediaMetadata} from '../mediaRecords'
import {getVideoThumbnail} from '../video/getVideoThumbnail'

/**
 * Returns a function that creates a video's preview image. It resolves to undefined for images, and on
 * errors.
 */
export const usePickedAssetThumbnailResolver = () => {
  const logger = useLoggingService()
  return async ({
    contentType,
    loggingParams,
    uri,
  }: {
    contentType: string
    loggingParams?: EventProperties
    uri: string
  }): Promise<MediaMetadata | undefined> => {
    if (!contentType.startsWith('video')) return undefined
    const properties = {...loggingParams, contentType}
    logger.logEvent(AnalyticsEvent.Video_ThumbnailGeneration_Started, properties)
    try {
      const thumbnail = await getVideoThumbnail({uri})
      logger.logEvent(AnalyticsEvent.Video_ThumbnailGeneration_Success, properties)
      return thumbnail
    } catch (error) {
      const errorMessage = (error instanceof Error && error.message) || 'unknown'
      logger.logEvent(AnalyticsEvent.Video_ThumbnailGeneration_Error, {...properties, errorMessage})
      logger.logError(error, 'Failed to generate video thumbnail', properties)
      return undefined
    }
  }
}
