import type {MessageRecord} from '@/model/chat/chatRecords'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import type {TextKey} from '@/translations/textKeys'
import {MediaGridSizes} from '../bubbleSizes'

/** A message's pictures and videos in their order, each with the stored renditions where there are some. */
export const listMessageMedia = (
  {media = {}, ownerId = ''}: MessageRecord,
  photos: Readonly<Record<string, MediaRecord>> = {},
): MediaRecord[] =>
  Object.entries(media)
    .sort(([, one], [, other]) => (one.order ?? 0) - (other.order ?? 0))
    .filter(([photoId]) => photoId !== '')
    .map(
      ([photoId, entry]) =>
        photos[photoId] ?? {
          imageHighRes: entry,
          ownerId,
          photoId,
          ...(entry.contentType?.startsWith('video/') && {video: entry}),
        },
    )

/** What stands for a message that has no words. */
export const mediaLabel = ({media = {}}: MessageRecord): TextKey => {
  const files = Object.values(media)
  const isVideo = files.every(({contentType}) => contentType?.startsWith('video/'))
  return files.length > 0 && isVideo ? 'socialMedia:video' : 'chats:photo'
}

const square = (size: number) => ({height: size, width: size})

/** One size for all cells of a message; a single picture keeps its shape. */
export const cellSize = (items: readonly MediaRecord[], isReply: boolean) => {
  if (isReply) return square(80)
  if (items.length > 1) return square(90)
  const largest = MediaGridSizes.IMAGE_MAX_WIDTH
  const [, width, height] = MediaUtils.GetBestImageMetadata(items[0], largest)
  if (!width || !height) return square(largest)
  const shownWidth = Math.min(width, largest)
  return {height: (shownWidth * height) / width, width: shownWidth}
}

/** A picture of an older message, which has only one. */
export const singlePictureSize = (width: number, height: number, isReply: boolean) => {
  const largest = isReply ? 100 : 246
  if (!width || !height) return square(largest)
  const shownWidth = Math.min(width / 2, largest)
  return {height: (shownWidth * height) / width, width: shownWidth}
}
