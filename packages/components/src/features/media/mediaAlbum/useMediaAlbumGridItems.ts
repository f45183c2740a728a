import {useMemo} from 'react'
import type {MediaAlbumEntry} from '../../../model/media/mediaAlbum/mediaAlbumRecords'
import type {MediaGridItemProps} from '../grid/MediaGridItem'
import {MediaAlbumUploadOverly} from './MediaAlbumUploadOverly'
import {usePendingMediaAlbumEntries} from './pendingMediaUploads'

const noEntries: readonly MediaAlbumEntry[] = []

/** The newest first; what the back end already lists is no longer pending. */
const orderEntries = (
  entries: readonly MediaAlbumEntry[],
  pending: readonly MediaAlbumEntry[] = noEntries,
) => {
  const listed = new Set(entries.map(({media}) => media.photoId))
  const missing = pending.filter(({media}) => media.photoId && !listed.has(media.photoId))
  return [...entries, ...missing].sort((left, right) => right.order - left.order)
}

/** An album's entries together with the person's uploads that are still under way. */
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
        resizeWidth: 250,
      })),
    [onPress, orderedEntries],
  )
  return {gridData, orderedEntries}
}
