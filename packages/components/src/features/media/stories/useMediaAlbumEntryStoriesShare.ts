import type {MediaRecord} from '@/model/media/mediaRecords'
import {canBeShared, usePhotoStoriesShare} from './usePhotoStoriesShare'

type StoriesShareProps = {
  albumId: string
  /** The event's id. */
  entityId: string
  logContext: string
  onFetchStart: (media: MediaRecord) => void
}

/** Generates a shareable picture from a photo in an event's album. */
export const useMediaAlbumEntryStoriesShare = ({
  albumId,
  entityId: eventId,
  ...props
}: StoriesShareProps) => ({
  ...usePhotoStoriesShare({
    ...props,
    requestFor: mediaId => ({
      albumId,
      eventId,
      mediaId,
      mediaSource: 'MediaAlbum',
      type: 'PostEventPhoto',
    }),
    loggingParams: {albumId},
  }),
  storieShareEnabled: canBeShared,
})
