import {atom, useAtomValue, useStore} from 'jotai'
import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {Listeners} from '@/model/data/database/Listeners'
import type {
  MediaAlbumEntry,
  MediaAlbumUploadSource,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import type {UploadMetadata} from '@/model/media/upload/uploadRecords'
import {createMediaRecord} from './optimisticAlbum'

export type PendingMediaAlbumUpload = {
  creationTimestamp: number
  uploadMetadata: UploadMetadata
  uploadSource: MediaAlbumUploadSource
}

type PendingUploads = Record<string, Record<string, PendingMediaAlbumUpload>>

/** Uploads by album id and media id, shown in their album until the back end lists them. */
const pendingUploadsAtom = atom<PendingUploads>({})

export const useMutatePendingMediaAlbumUpload = () => {
  const store = useStore()

  const updateAlbum = (
    albumId: string,
    edit: (uploads: PendingUploads[string]) => PendingUploads[string],
  ) => store.set(pendingUploadsAtom, all => ({...all, [albumId]: edit(all[albumId] ?? {})}))

  return {
    addPendingMediaUpload: (albumId: string, upload: PendingMediaAlbumUpload) => {
      // Signing out clears them together with the running uploads.
      Listeners.MEDIA_UPLOADS.albums ??= {off: () => store.set(pendingUploadsAtom, {})}
      updateAlbum(albumId, uploads => ({...uploads, [upload.uploadMetadata.photoId]: upload}))
    },
    findLocalFile: (albumId: string, mediaId: string) =>
      store.get(pendingUploadsAtom)[albumId]?.[mediaId]?.uploadMetadata.localUri,
    removePendingMediaUpload: (albumId: string, mediaId: string) =>
      updateAlbum(albumId, ({[mediaId]: _, ...others}) => others),
  }
}

export const usePendingMediaAlbumEntries = (albumId: string): MediaAlbumEntry[] => {
  const ownerId = useSelector(selectActiveUserId)
  const uploads = useAtomValue(pendingUploadsAtom)[albumId]
  return useMemo(
    () =>
      Object.values(uploads ?? {}).map(({creationTimestamp, uploadMetadata, uploadSource}) => ({
        addedAt: creationTimestamp,
        media: createMediaRecord({...uploadMetadata, ownerId, url: uploadMetadata.localUri}),
        order: creationTimestamp,
        uploadSource,
      })),
    [ownerId, uploads],
  )
}
