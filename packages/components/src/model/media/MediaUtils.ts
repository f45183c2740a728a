import type {MediaMetadata, MediaRecord} from './mediaRecords'

type MaybeMedia = MediaRecord | null | undefined
type Rendition = readonly [url: string, width: number, height: number, contentType: string]

const nothing: Rendition = ['', 0, 0, '']

const convertMediaMetadataToArray = (file?: MediaMetadata): Rendition =>
  file
    ? [
        file.url ?? '',
        file.dimensionsWidth ?? 0,
        file.dimensionsHeight ?? 0,
        file.contentType ?? '',
      ]
    : nothing

const GetContentType = (media: MaybeMedia) =>
  media?.video?.contentType ||
  media?.imageHighRes?.contentType ||
  media?.imageMediumRes?.contentType ||
  media?.imageLowRes?.contentType ||
  'image/png'

/** The file to download: the video, or the photo in its original size. */
const GetDownload = (media: MaybeMedia): MediaMetadata =>
  [
    media?.video,
    media?.imageOriginalRes,
    media?.imageHighRes,
    media?.imageMediumRes,
    media?.imageLowRes,
  ].find(file => file?.url) ?? {}

/** Width divided by height; 1 if the size is unknown. */
const GetAspectRatio = (media: MaybeMedia) => {
  const {dimensionsHeight, dimensionsWidth} = media?.imageHighRes ?? {}
  return dimensionsHeight && dimensionsWidth ? dimensionsWidth / dimensionsHeight : 1
}

/** Selects which file of a photo or video to use. */
export const MediaUtils = {
  GetAspectRatio,
  /** The image for a picture that is shown `size` points wide. */
  GetBestImageMetadata: (media: MaybeMedia, size?: number, excludeVideo = false): Rendition => {
    if (!media || (excludeVideo && media.video)) return nothing
    const {imageHighRes, imageLowRes, imageMediumRes} = media
    if (size !== undefined && size <= 200 && imageLowRes) {
      return convertMediaMetadataToArray(imageLowRes)
    }
    const isSmall = size !== undefined && size <= 500
    return convertMediaMetadataToArray(isSmall ? (imageMediumRes ?? imageHighRes) : imageHighRes)
  },
  GetContentType,
  GetDownload,
  GetDownloadUrl: (media: MaybeMedia) => GetDownload(media).url ?? '',
  /**
   * The image for a square that is `size` points wide. Of a panorama, the square shows only a part, for which
   * the smallest image is too blurred.
   */
  GetSquareUrl: (media: MaybeMedia, size = 200) => {
    const ratio = GetAspectRatio(media)
    const isLong = Math.max(ratio, 1 / ratio) > 2
    return MediaUtils.GetBestImageMetadata(media, isLong ? Math.max(size, 500) : size)[0]
  },
  GetUrl: (media: MaybeMedia) => {
    switch (GetContentType(media)) {
      case 'video/mp4':
        return media?.video?.url ?? ''
      case 'image/jpeg':
      case 'image/jpg':
      case 'image/png':
        return media?.imageHighRes?.url ?? ''
      default:
        return ''
    }
  },
  IsVideo: (media: MaybeMedia) => GetContentType(media).startsWith('video'),
}
