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
  /** Creates the back end request for a photo; undefined if the photo no longer exists. */
  requestFor: (mediaId: string) => GeneratedAssetRequest | undefined
  /** Analytics properties that identify the photo's album or chat. */
  loggingParams: Record<string, string>
}

/** Only uploaded photos: no videos, no GIFs. */
export const canBeShared = ({imageHighRes, photoId, video}: MediaRecord) => {
  const {contentType, url = ''} = imageHighRes ?? {}
  return !video && !!photoId && /^https?:/.test(url) && contentType !== 'image/gif'
}

/** Limits a portrait placeholder's width to that of the generated 9:16 picture. */
const placeholderSize = (height = 0, width = 0) => ({
  placeholderHeight: height,
  placeholderWidth: height > width && width > 0 ? Math.min(width, (height * 9) / 16) : width,
})

/** Generates a shareable picture from a photo of an event. */
export const usePhotoStoriesShare = ({
  logContext: context,
  onFetchStart,
  requestFor,
  loggingParams,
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
      const properties = {...loggingParams, context, mediaId}
      logger.logEvent(AnalyticsEvent.Event_PostEventPhoto_PreCondFailed, properties)
      return
    }
    onFetchStart(media)
    setSize(placeholderSize(imageHighRes?.dimensionsHeight, imageHighRes?.dimensionsWidth))
    // The sheet shows the error.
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
      // `isLoading` instead of `isFetching`: a photo that is shared again already has its picture.
      isFetching: isLoading,
      uri: lastGeneratedAssetUri,
    },
  }
}
