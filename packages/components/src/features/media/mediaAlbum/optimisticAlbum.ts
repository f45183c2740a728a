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

/** A media record for the cache until the back end's own record arrives. */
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

/** Updates all cached queries of the album: a preview has a limit, the album's own screen has none. */
const updateCachedAlbum = (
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

/** Shows the local files, because the uploaded ones would be downloaded in their original size. */
export const addEntriesToCache = (
  queryClient: QueryClient,
  {albumId, media, uploadSource}: MediaAlbumEntriesRequest,
  ownerId: string,
  findLocalFile: (albumId: string, mediaId: string) => string | undefined,
) => {
  const addedAt = Date.now()
  const added = media.map(
    ({creationTimestamp, downloadUrl, mediaId, ...file}): MediaAlbumEntry => ({
      addedAt,
      media: createMediaRecord({
        ...file,
        ownerId,
        photoId: mediaId,
        url: findLocalFile(albumId, mediaId) ?? downloadUrl,
      }),
      order: creationTimestamp,
      uploadSource,
    }),
  )
  updateCachedAlbum(queryClient, albumId, album => ({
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
  updateCachedAlbum(queryClient, albumId, album => ({
    ...album,
    entries: album.entries.filter(({media}) => !mediaIds.includes(media.photoId ?? '')),
    totalEntryCount: Math.max(0, album.totalEntryCount - mediaIds.length),
  }))
