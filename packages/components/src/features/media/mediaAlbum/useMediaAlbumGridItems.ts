import {useEffect, useEffectEvent, useMemo} from 'react'
import {useWindowDimensions} from 'react-native'
import {useStore} from 'react-redux'
import type {MediaAlbumEntry} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {SendState} from '@/model/store/sendState'
import {ActionPendingUploadFinished} from '@/model/store/uiActions'
import {selectPendingUploadState, type UiRootState} from '@/model/store/uiSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {MediaGridItemProps} from '../grid/MediaGridItem'
import {MediaAlbumUploadOverly} from './MediaAlbumUploadOverly'
import {useMutatePendingMediaAlbumUpload, usePendingMediaAlbumEntries} from './pendingMediaUploads'

/** Of the album's screen, and of its preview on the event's page. */
export const albumColumns = 3

const noEntries: readonly MediaAlbumEntry[] = []

/** Newest first. Drops pending entries that the back end already lists. */
const orderEntries = (
  entries: readonly MediaAlbumEntry[],
  pending: readonly MediaAlbumEntry[] = noEntries,
) => {
  const listed = new Set(entries.map(({media}) => media.photoId))
  const missing = pending.filter(({media}) => media.photoId && !listed.has(media.photoId))
  return [...entries, ...missing].sort((left, right) => right.order - left.order)
}

/**
 * Marks a failed upload as successful if the album lists it: only the response was lost. Failures stay on the
 * device after a restart, unlike pending entries.
 */
const useResolveFailedUploads = (albumId: string, entries: readonly MediaAlbumEntry[]) => {
  const dispatch = useAppDispatch()
  const store = useStore<UiRootState>()
  const {removePendingMediaUpload} = useMutatePendingMediaAlbumUpload()
  const resolveFailedUploads = useEffectEvent(() => {
    const states = selectPendingUploadState(store.getState())
    for (const {media} of entries) {
      const {photoId: uploadId = ''} = media
      if (states[uploadId] !== SendState.ERROR) continue
      dispatch(ActionPendingUploadFinished({sendState: SendState.SUCCESS, uploadId}))
      removePendingMediaUpload(albumId, uploadId)
    }
  })
  useEffect(() => resolveFailedUploads(), [entries])
}

/** An album's entries and the user's pending uploads. */
export const useMediaAlbumGridItems = ({
  albumId,
  entries = noEntries,
  includePendingEntries = true,
  onPress,
}: {
  albumId: string
  entries?: readonly MediaAlbumEntry[]
  includePendingEntries?: boolean
  onPress?: MediaGridItemProps['onPress']
}) => {
  const pending = usePendingMediaAlbumEntries(albumId)
  const cellSize = useWindowDimensions().width / albumColumns
  useResolveFailedUploads(albumId, entries)
  const orderedEntries = useMemo(
    () => orderEntries(entries, includePendingEntries ? pending : noEntries),
    [entries, includePendingEntries, pending],
  )
  const gridData = useMemo(
    () =>
      orderedEntries.map(({media}, index) => ({
        Overlay: MediaAlbumUploadOverly,
        index,
        media,
        onPress,
        resolveMediaUri: (shown: MediaRecord) => MediaUtils.GetSquareUrl(shown, cellSize),
        // At a width of 250, a panorama would be only a few pixels high and blurry.
        ...(MediaUtils.GetAspectRatio(media) > 2 ? {resizeHeight: 250} : {resizeWidth: 250}),
      })),
    [cellSize, onPress, orderedEntries],
  )
  return {gridData, orderedEntries}
}
