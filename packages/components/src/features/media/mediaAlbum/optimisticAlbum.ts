import type {QueryClient} from '@tanstack/react-query'
import type {
  MediaAlbumEntriesRequest,
  MediaAlbumEntry,
  MediaAlbumResponse,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {resolveMediaAlbumQueryKey} from '@/model/media/mediaAlbum/useMediaAlbumQuery'
import type {MediaMetadata, MediaRecord} from '@/model/media/mediaRecords'

type NewMedia = {
  contentType: string
  height: number
  ownerId: string
  photoId: string
  thumbnail?: MediaMetadata
  url: string
  width: number
}

/** The record of a medium that the back end doesn't know yet. */
export const createMediaRecord = ({
  contentType,
  height,
  ownerId,
  photoId,
  thumbnail,
  url,
  width,
}: NewMedia): MediaRecord => {
  const file = {contentType, dimensionsHeight: height, dimensionsWidth: width, url}
  const files = contentType.startsWith('video')
    ? {...(thumbnail && {imageHighRes: thumbnail}), video: file}
    : {imageHighRes: file, imageOriginalRes: file}
  return {...files, ownerId, photoId}
}

/** A preview asks for fewer entries than the album's own screen, and both have to change. */
const changeAlbum = (
  queryClient: QueryClient,
  albumId: string,
  change: (album: MediaAlbumResponse) => MediaAlbumResponse,
) => {
  const filter = {queryKey: resolveMediaAlbumQueryKey({albumId})}
  for (const [key, album] of queryClient.getQueriesData<MediaAlbumResponse>(filter)) {
    if (!album) continue
    const limit = typeof key[2] === 'number' ? key[2] : undefined
    const changed = change(album)
    queryClient.setQueryData(key, {...changed, entries: changed.entries.slice(0, limit)})
  }
}

export const addEntriesToCache = (
  queryClient: QueryClient,
  {albumId, media, uploadSource}: MediaAlbumEntriesRequest,
  ownerId: string,
) => {
  const addedAt = Date.now()
  const added = media.map(
    ({creationTimestamp, downloadUrl, mediaId, ...file}): MediaAlbumEntry => ({
      addedAt,
      media: createMediaRecord({...file, ownerId, photoId: mediaId, url: downloadUrl}),
      order: creationTimestamp,
      uploadSource,
    }),
  )
  changeAlbum(queryClient, albumId, album => ({
    ...album,
    entries: [...added, ...album.entries],
    totalEntryCount: album.totalEntryCount + added.length,
  }))
}

export const removeEntriesFromCache = (
  queryClient: QueryClient,
  albumId: string,
  mediaIds: readonly string[],
) =>
  changeAlbum(queryClient, albumId, album => ({
    ...album,
    entries: album.entries.filter(({media}) => !mediaIds.includes(media.photoId ?? '')),
    totalEntryCount: Math.max(0, album.totalEntryCount - mediaIds.length),
  }))
