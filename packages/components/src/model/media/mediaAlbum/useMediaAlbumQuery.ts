import {useIsFocused} from '@react-navigation/native'
import {useEffect} from 'react'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {SECOND} from '@/model/time/durations'
import type {MediaAlbumResponse} from './mediaAlbumRecords'

/** Without a limit, the key also matches all other keys of the album when invalidating queries. */
export const resolveMediaAlbumQueryKey = ({albumId, limit}: {albumId: string; limit?: number}) =>
  limit === undefined
    ? (['MediaAlbum', albumId] as const)
    : (['MediaAlbum', albumId, limit] as const)

type AlbumOptions = {
  albumId: string
  enabled?: boolean
  /** The number of entries; absent means all. */
  limit?: number
}

const useAlbum = ({
  albumId,
  enabled = true,
  limit,
  refetchInterval,
}: AlbumOptions & {refetchInterval?: number}) =>
  useApiFetchQuery<MediaAlbumResponse>(
    {albumId, limit, type: 'mediaAlbum'},
    {
      enabled: enabled && albumId !== '',
      queryKey: resolveMediaAlbumQueryKey({albumId, limit}),
      refetchInterval,
      subscribed: useIsFocused(),
    },
  )

/**
 * Albums have no listener, so the query polls while its screen is focused. Of a whole album, it only polls the newest
 * entry and the number of entries, and fetches the others again if these have changed.
 */
export const useMediaAlbumQuery = ({albumId, enabled = true, limit}: AlbumOptions) => {
  const isWhole = limit === undefined
  const refetchInterval = 20 * SECOND
  const album = useAlbum({
    albumId,
    enabled,
    limit,
    refetchInterval: isWhole ? undefined : refetchInterval,
  })
  const newest = useAlbum({albumId, enabled: enabled && isWhole, limit: 1, refetchInterval})
  const {data, refetch} = album
  const isOutdated =
    !!data &&
    !!newest.data &&
    (data.totalEntryCount !== newest.data.totalEntryCount ||
      data.entries[0]?.media.photoId !== newest.data.entries[0]?.media.photoId)
  useEffect(() => {
    if (isWhole && isOutdated) void refetch()
  }, [isOutdated, isWhole, newest.dataUpdatedAt, refetch])
  return album
}
