import {useIsFocused} from '@react-navigation/native'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {SECOND} from '@/model/time/durations'
import type {MediaAlbumResponse} from './mediaAlbumRecords'

/** Without a limit it also leads all keys of the album. */
export const resolveMediaAlbumQueryKey = ({albumId, limit}: {albumId: string; limit?: number}) =>
  limit === undefined
    ? (['MediaAlbum', albumId] as const)
    : (['MediaAlbum', albumId, limit] as const)

/** Nothing tells of what others add: an album is asked for again while somebody looks at it. */
export const useMediaAlbumQuery = ({
  albumId,
  enabled = true,
  limit,
}: {
  albumId: string
  enabled?: boolean
  /** How many entries; absent, all of them. */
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
