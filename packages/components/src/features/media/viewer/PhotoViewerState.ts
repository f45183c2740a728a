import type {MediaRecord} from '@/model/media/mediaRecords'

/** What the full-screen viewer shows, and where it was opened. */
export type PhotoViewerState = {
  albumId?: string
  /** Stands in the viewer's header. */
  albumName?: string
  communityId?: string
  context?: 'album' | 'chat' | 'MediaAlbumViewer'
  /** The page shown first. */
  index?: number
  photos?: readonly MediaRecord[]
  threadId?: string
  threadType?: string
}
