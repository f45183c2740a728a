import {useIsFocused} from '@react-navigation/native'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {SECOND} from '@/model/time/durations'
import type {MediaAlbumResponse} from './mediaAlbumRecords'

/** Without a limit, the key also matches all other keys of the album when invalidating queries. */
export const resolveMediaAlbumQueryKey = ({albumId, limit}: {albumId: string; limit?: number}) =>
  limit === undefined
    ? (['MediaAlbum', albumId] as const)
    : (['MediaAlbum', albumId, limit] as const)

/** Albums have no listener, so the query polls while its screen is focused. */
export const useMediaAlbumQuery = ({
  albumId,
  enabled = true,
  limit,
}: {
  albumId: string
  enabled?: boolean
  /** The number of entries; absent means all. */
  limit?: number
}) =>
  useApiFetchQuery<MediaAlbumResponse>(
    {albumId, limit, type: 'mediaAlbum'},
    {
      enabled: enabled && albumId !== '',
      queryKey: resolveMediaAlbumQueryKey({albumId, limit}),
      refetchInterval: 20 * SECOND,
      subscribed: useIsFocused(),
    },
  )
