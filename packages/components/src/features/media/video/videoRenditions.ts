import type {MediaMetadata, MediaRecord} from '@/model/media/mediaRecords'

type MaybeMedia = MediaRecord | null | undefined

/** The video file to play; undefined for photos. */
export const resolveSharedMediaVideoMetadata = (media: MaybeMedia): MediaMetadata | undefined =>
  media?.videoHighCompatibility ?? media?.video

/** Which of the record's two video fields has this URL. */
export const resolveVideoMetadataKey = (url: string | undefined, media: MaybeMedia) => {
  if (!url || !media) return null
  if (url === media.video?.url) return 'video'
  return url === media.videoHighCompatibility?.url ? 'videoHighCompatibility' : null
}
