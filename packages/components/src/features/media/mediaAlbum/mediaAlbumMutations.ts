import {useMutation, useQueryClient} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {fetchLatest, useApiRemoveMutation} from '@/model/data/calls/apiQueries'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {isResponseLost} from '@/model/data/calls/lostResponses'
import type {
  MediaAlbumEntriesRequest,
  MediaAlbumResponse,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {resolveMediaAlbumQueryKey} from '@/model/media/mediaAlbum/useMediaAlbumQuery'
import {SendState} from '@/model/store/sendState'
import {ActionPendingUploadFinished} from '@/model/store/uiActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {removeEntriesFromCache, addEntriesToCache} from './optimisticAlbum'
import {useMutatePendingMediaAlbumUpload} from './pendingMediaUploads'

const isListedIn = (
  album: MediaAlbumResponse | null | undefined,
  {media}: MediaAlbumEntriesRequest,
) => {
  const listed = new Set(album?.entries.map(entry => entry.media.photoId))
  return media.every(({mediaId}) => listed.has(mediaId))
}

/** After a lost response, checks whether the album contains the media. */
const isListed = async (request: MediaAlbumEntriesRequest) =>
  isListedIn(await fetchLatest({albumId: request.albumId, type: 'mediaAlbum'}), request)

/**
 * Adds uploaded media to an album. The back end ignores repeated requests for the same media. Callers refetch the album
 * after the last request.
 */
export const useAddMediaAlbumEntriesMutation = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const ownerId = useSelector(selectActiveUserId)
  const queryClient = useQueryClient()
  const {findLocalFile, removePendingMediaUpload} = useMutatePendingMediaAlbumUpload()
  return useMutation({
    mutationFn: async (payload: MediaAlbumEntriesRequest) => {
      try {
        await FirebaseFunctionsCallable({logger, name: 'api-create', payload})
      } catch (error) {
        // Reports an error only if the entries are really missing: otherwise users would upload them again.
        if (!isResponseLost(error) || !(await isListed(payload).catch(() => false))) throw error
      }
      return {album: {id: payload.albumId}}
    },
    // The preceding upload also waits for a connection.
    networkMode: 'offlineFirst',
    onError: (_error, {albumId, media}) => {
      const mediaIds = media.map(({mediaId}) => mediaId)
      removeEntriesFromCache(queryClient, albumId, mediaIds)
      // Marks the pending entry as a failed upload.
      for (const uploadId of mediaIds) {
        dispatch(ActionPendingUploadFinished({sendState: SendState.ERROR, uploadId}))
      }
    },
    onMutate: async request => {
      // A running fetch may return without the entry. The first one continues: nothing would start it again.
      await queryClient.cancelQueries({
        predicate: ({state}) => state.data !== undefined,
        queryKey: resolveMediaAlbumQueryKey(request),
      })
      addEntriesToCache(queryClient, request, ownerId, findLocalFile)
    },
    onSuccess: (_data, request) => {
      const {albumId, media} = request
      for (const {mediaId} of media) removePendingMediaUpload(albumId, mediaId)
      const queryKey = resolveMediaAlbumQueryKey({albumId})
      const album = queryClient.getQueryData<MediaAlbumResponse>(queryKey)
      // The album's first fetch returned meanwhile, without the entry.
      if (album && !isListedIn(album, request)) {
        void queryClient.invalidateQueries({exact: true, queryKey})
      }
    },
    retry: (failures, error) => failures < 3 && isResponseLost(error),
  })
}

type RemovalRequest = {albumId: string; mediaIds: string[]; type: 'mediaAlbumEntries'}

/**
 * Removes an entry from the cache only after the back end has. An optimistic removal would move on
 * to the next photo even if the deletion then fails.
 */
export const useRemoveMediaAlbumEntryMutation = () => {
  const queryClient = useQueryClient()
  return useApiRemoveMutation<null, RemovalRequest>({
    networkMode: 'always',
    onSuccess: async (_data, {albumId, mediaIds}) => {
      // A running fetch may still return the entry.
      await queryClient.cancelQueries({queryKey: resolveMediaAlbumQueryKey({albumId})})
      removeEntriesFromCache(queryClient, albumId, mediaIds)
    },
  })
}
