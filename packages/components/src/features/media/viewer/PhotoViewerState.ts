import type {MediaRecord} from '@/model/media/mediaRecords'

/** The full-screen viewer's content, and the place from which it was opened. */
export type PhotoViewerState = {
  albumId?: string
  /** Shown in the header. */
  albumName?: string
  communityId?: string
  context?: 'album' | 'chat' | 'MediaAlbumViewer'
  /** The initial page. */
  index?: number
  photos?: readonly MediaRecord[]
  threadId?: string
  threadType?: string
}
