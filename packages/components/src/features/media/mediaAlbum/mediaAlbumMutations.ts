import {useQueryClient} from '@tanstack/react-query'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '../../../model/auth/authSelectors'
import {useApiCreateMutation, useApiRemoveMutation} from '../../../model/data/apiQueries'
import type {
  MediaAlbumEntriesRequest,
  MediaAlbumResponse,
} from '../../../model/media/mediaAlbum/mediaAlbumRecords'
import {resolveMediaAlbumQueryKey} from '../../../model/media/mediaAlbum/useMediaAlbumQuery'
import {SendState} from '../../../model/store/sendState'
import {ActionPendingUploadFinished} from '../../../model/store/uiActions'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {hideEntries, showNewEntries} from './optimisticAlbum'
import {useMutatePendingMediaAlbumUpload} from './pendingMediaUploads'

/** Lists uploaded media in an album. The back end takes each of them once, however often it is told. */
export const useAddMediaAlbumEntriesMutation = () => {
  const dispatch = useAppDispatch()
  const ownerId = useSelector(selectActiveUserId)
  const queryClient = useQueryClient()
  const {removePendingMediaUpload} = useMutatePendingMediaAlbumUpload()
  return useApiCreateMutation<Pick<MediaAlbumResponse, 'album'>, MediaAlbumEntriesRequest>({
    // The upload before it waits for the line too.
    networkMode: 'offlineFirst',
    onError: (_error, {media}) => {
      // The tile carries the mark of a failed upload from now on.
      for (const {mediaId: uploadId} of media) {
        dispatch(ActionPendingUploadFinished({sendState: SendState.ERROR, uploadId}))
      }
    },
    onMutate: async request => {
      const queryKey = resolveMediaAlbumQueryKey(request)
      await queryClient.cancelQueries({queryKey})
      showNewEntries(queryClient, request, ownerId)
    },
    onSettled: (_data, _error, request) =>
      queryClient.invalidateQueries({queryKey: resolveMediaAlbumQueryKey(request)}),
    onSuccess: (_data, {albumId, media}) => {
      for (const {mediaId} of media) removePendingMediaUpload(albumId, mediaId)
    },
    retry: 3,
  })
}

type RemovalRequest = {albumId: string; mediaIds: string[]; type: 'mediaAlbumEntries'}

/** A medium leaves the album once it is gone: in place of one that comes back stands another meanwhile. */
export const useRemoveMediaAlbumEntryMutation = () => {
  const queryClient = useQueryClient()
  return useApiRemoveMutation<null, RemovalRequest>({
    networkMode: 'always',
    onSuccess: async (_data, {albumId, mediaIds}) => {
      // What is being fetched may still list it.
      await queryClient.cancelQueries({queryKey: resolveMediaAlbumQueryKey({albumId})})
      hideEntries(queryClient, albumId, mediaIds)
    },
  })
}
