import type {MessageMediaRecord, MessageRecord} from '@/model/chat/chatRecords'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import type {TextKey} from '@/translations/textKeys'
import {MediaGridSizes} from '../bubbleSizes'

const toFiles = ({thumbnail, ...file}: MessageMediaRecord): MediaRecord => {
  if (file.contentType?.startsWith('video/')) {
    return {imageHighRes: thumbnail ?? {...file, url: ''}, video: file}
  }
  return {imageHighRes: file, ...(thumbnail && {imageLowRes: thumbnail, imageMediumRes: thumbnail})}
}

/** Lists a message's photos and videos in order, as stored photo records where these exist. */
export const listMessageMedia = (
  {media = {}, ownerId = ''}: MessageRecord,
  photos: Readonly<Record<string, MediaRecord>> = {},
): MediaRecord[] =>
  Object.entries(media)
    .sort(([, one], [, other]) => (one.order ?? 0) - (other.order ?? 0))
    .filter(([photoId]) => photoId !== '')
    .map(([photoId, entry]) => photos[photoId] ?? {...toFiles(entry), ownerId, photoId})

/** A text for messages without one, such as "Photo". */
export const mediaLabel = ({media = {}}: MessageRecord): TextKey => {
  const files = Object.values(media)
  const isVideo = files.every(({contentType}) => contentType?.startsWith('video/'))
  return files.length > 0 && isVideo ? 'socialMedia:video' : 'chats:photo'
}

const square = (size: number) => ({height: size, width: size})

/** All cells of a message have the same size; a single image keeps its aspect ratio. */
export const cellSize = (items: readonly MediaRecord[], isReply: boolean) => {
  if (isReply) return square(80)
  if (items.length > 1) return square(90)
  const maxWidth = MediaGridSizes.IMAGE_MAX_WIDTH
  const [, width, height] = MediaUtils.GetBestImageMetadata(items[0], maxWidth)
  if (!width || !height) return square(maxWidth)
  const shownWidth = Math.min(width, maxWidth)
  return {height: (shownWidth * height) / width, width: shownWidth}
}

/** The size of an image in the old format, which has one image per message. */
export const singlePictureSize = (width: number, height: number, isReply: boolean) => {
  const maxWidth = isReply ? 100 : 246
  if (!width || !height) return square(maxWidth)
  const shownWidth = Math.min(width / 2, maxWidth)
  return {height: (shownWidth * height) / width, width: shownWidth}
}
