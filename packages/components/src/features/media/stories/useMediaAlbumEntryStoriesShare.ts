import {useState} from 'react'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {useFetchGeneratedAsset} from '../../events/sharing/useFetchGeneratedAsset'
import type {MediaRecord} from '../mediaRecords'

type StoriesShareProps = {
  albumId: string
  /** The event's id. */
  entityId: string
  logContext: string
  onFetchStart: (media: MediaRecord) => void
}

/** Stored photos only: neither videos nor moving pictures, nor what is still on its way up. */
const storieShareEnabled = ({imageHighRes, photoId, video}: MediaRecord) => {
  const {contentType, url = ''} = imageHighRes ?? {}
  return !video && !!photoId && /^https?:/.test(url) && contentType !== 'image/gif'
}

/** A portrait's placeholder is never wider than the picture will be. */
export const placeholderSize = (height = 0, width = 0) => ({
  placeholderHeight: height,
  placeholderWidth: height > width && width > 0 ? Math.min(width, (height * 9) / 16) : width,
})

/** Makes a picture for sharing out of a photo of an event's album. */
export const useMediaAlbumEntryStoriesShare = ({
  albumId,
  entityId: eventId,
  logContext: context,
  onFetchStart,
}: StoriesShareProps) => {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [size, setSize] = useState(() => placeholderSize())
  const {fetchGeneratedAsset, lastGeneratedAssetQuery, lastGeneratedAssetUri} =
    useFetchGeneratedAsset({logContext: context})
  const {error, isError, isFetching} = lastGeneratedAssetQuery

  const handleStoriesShare = (media: MediaRecord) => {
    const {imageHighRes, photoId: mediaId} = media
    if (!mediaId || !imageHighRes?.url) {
      logger.logEvent(AnalyticsEvent.Event_PostEventPhoto_PreCondFailed, {
        albumId,
        context,
        mediaId,
      })
      return
    }
    onFetchStart(media)
    setSize(placeholderSize(imageHighRes.dimensionsHeight, imageHighRes.dimensionsWidth))
    // The sheet tells of a failure.
    fetchGeneratedAsset({
      albumId,
      eventId,
      mediaId,
      mediaSource: 'MediaAlbum',
      type: 'PostEventPhoto',
    }).catch(() => undefined)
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
      isFetching,
      uri: lastGeneratedAssetUri,
    },
    storieShareEnabled,
  }
}
