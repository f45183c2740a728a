import type {MessageRecord} from '@/model/chat/chatRecords'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {listMessageMedia} from '../../bubbles/media/messageMedia'

/** A picture of an older message goes by the message's id. */
const singlePicture = ({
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

/** All pictures and videos of a conversation as one pages through them; messages come oldest first. */
export const listThreadPhotos = (
  messages: readonly MessageRecord[],
  photos: Readonly<Record<string, MediaRecord>> = {},
): MediaRecord[] =>
  messages.filter(isShown).flatMap(message => {
    if (!message.media) return photos[message.key ?? ''] ?? singlePicture(message)
    return listMessageMedia(message, photos).map(media => ({
      creationTimestamp: message.createdAt,
      ...media,
    }))
  })
