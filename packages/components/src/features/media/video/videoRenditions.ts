import type {MediaMetadata, MediaRecord} from '@/model/media/mediaRecords'

type MaybeMedia = MediaRecord | null | undefined

/** The file to play, if the medium is a video. */
export const resolveSharedMediaVideoMetadata = (media: MaybeMedia): MediaMetadata | undefined =>
  media?.videoHighCompatibility ?? media?.video

/** Which of a medium's two videos an address belongs to. */
export const resolveVideoMetadataKey = (url: string | undefined, media: MaybeMedia) => {
  if (!url || !media) return null
  if (url === media.video?.url) return 'video'
  return url === media.videoHighCompatibility?.url ? 'videoHighCompatibility' : null
}
