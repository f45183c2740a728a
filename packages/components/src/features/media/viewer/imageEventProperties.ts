import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {resolveSharedMediaVideoMetadata} from '../video/videoRenditions'
import type {PhotoViewerState} from './PhotoViewerState'

type Place = Pick<
  PhotoViewerState,
  'albumId' | 'communityId' | 'context' | 'threadId' | 'threadType'
>

/** Analytics properties of a viewed photo or video. */
export const imageEventProperties = (
  media: MediaRecord,
  {albumId, communityId, context, threadId, threadType}: Place,
) => ({
  contentType: MediaUtils.GetContentType(media),
  context,
  photoId: media.photoId ?? '',
  uri: getLoggableUri(
    resolveSharedMediaVideoMetadata(media)?.url ||
      MediaUtils.GetBestImageMetadata(media, 2000, true)[0],
  ),
  ...(albumId && {albumId}),
  ...(communityId && {communityId}),
  ...(threadId && {threadId}),
  ...(threadType && {threadType}),
})
