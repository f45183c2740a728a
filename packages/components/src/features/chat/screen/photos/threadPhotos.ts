import type {MessageRecord} from '@/model/chat/chatRecords'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {listMessageMedia} from '../../bubbles/media/messageMedia'

/** The image of a message in the old format, under the message's id. */
const toMediaRecord = ({
  contentType = '',
  createdAt,
  image = '',
  imageHeight = 0,
  imageWidth = 0,
  key,
  ownerId,
}: MessageRecord): MediaRecord => ({
  creationTimestamp: createdAt,
  imageHighRes: {
    contentType,
    dimensionsHeight: imageHeight,
    dimensionsWidth: imageWidth,
    url: image,
  },
  ownerId,
  photoId: key,
})

const isShown = ({contentType, deleted, image, media}: MessageRecord) =>
  !deleted && Boolean(image || media) && contentType !== 'image/gif'

/**
 * Lists the photos and videos of a conversation for the photo viewer, except GIFs. `messages` must be sorted
 * oldest first.
 */
export const listThreadPhotos = (
  messages: readonly MessageRecord[],
  photos: Readonly<Record<string, MediaRecord>> = {},
): MediaRecord[] =>
  messages.filter(isShown).flatMap(message => {
    if (!message.media) return photos[message.key ?? ''] ?? toMediaRecord(message)
    return listMessageMedia(message, photos).map(media => ({
      creationTimestamp: message.createdAt,
      ...media,
    }))
  })
