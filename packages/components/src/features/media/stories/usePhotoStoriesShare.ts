import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  type GeneratedAssetRequest,
  useFetchGeneratedAsset,
} from '@/model/events/useFetchGeneratedAsset'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {useTranslation} from '@/translations/useTranslation'

type StoriesShareProps = {
  logContext: string
  onFetchStart: (media: MediaRecord) => void
  /** Where the photo is found; nothing if it is not there any more. */
  requestFor: (mediaId: string) => GeneratedAssetRequest | undefined
  /** Names the place of the photos in analytics. */
  loggingParams: Record<string, string>
}

/** Stored photos only: neither videos nor moving pictures, nor what is still on its way up. */
export const canBeShared = ({imageHighRes, photoId, video}: MediaRecord) => {
  const {contentType, url = ''} = imageHighRes ?? {}
  return !video && !!photoId && /^https?:/.test(url) && contentType !== 'image/gif'
}

/** A portrait's placeholder is never wider than the picture will be. */
const placeholderSize = (height = 0, width = 0) => ({
  placeholderHeight: height,
  placeholderWidth: height > width && width > 0 ? Math.min(width, (height * 9) / 16) : width,
})

/** Makes a picture for sharing out of somebody's photo of an event. */
export const usePhotoStoriesShare = ({
  logContext: context,
  onFetchStart,
  requestFor,
  loggingParams: whereabouts,
}: StoriesShareProps) => {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [size, setSize] = useState(() => placeholderSize())
  const {fetchGeneratedAsset, lastGeneratedAssetQuery, lastGeneratedAssetUri} =
    useFetchGeneratedAsset({logContext: context})
  const {error, isError, isLoading} = lastGeneratedAssetQuery

  const handleStoriesShare = (media: MediaRecord) => {
    const {imageHighRes, photoId: mediaId = ''} = media
    const request = mediaId && imageHighRes?.url ? requestFor(mediaId) : undefined
    if (!request) {
      const properties = {...whereabouts, context, mediaId}
      logger.logEvent(AnalyticsEvent.Event_PostEventPhoto_PreCondFailed, properties)
      return
    }
    onFetchStart(media)
    setSize(placeholderSize(imageHighRes?.dimensionsHeight, imageHighRes?.dimensionsWidth))
    // The sheet tells of a failure.
    fetchGeneratedAsset(request).catch(() => undefined)
  }

  return {
    handleStoriesShare,
    lastGeneratedAssetQuery,
    lastGeneratedAssetUri,
    shareSheetProps: {
      ...size,
      error: isError
        ? t('events:shareEventContentError', {code: error.code ?? 'unknown'})
        : undefined,
      // Shared once more, a photo has its picture already.
      isFetching: isLoading,
      uri: lastGeneratedAssetUri,
    },
  }
}
