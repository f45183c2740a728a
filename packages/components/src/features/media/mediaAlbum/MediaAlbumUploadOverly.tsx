import {useSelector} from 'react-redux'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {SendState} from '@/model/store/sendState'
import {
  selectPendingUploadProgress,
  selectPendingUploadState,
  type UiRootState,
} from '@/model/store/uiSelectors'
import {MediaGridItemOverlay} from '../grid/MediaGridItemOverlay'

/** The upload progress of one album entry. Selects only that entry's state, to avoid other re-renders. */
export function MediaAlbumUploadOverly({photoId = '', video}: MediaRecord) {
  const progress = useSelector((state: UiRootState) => selectPendingUploadProgress(state)[photoId])
  const sendState = useSelector((state: UiRootState) => selectPendingUploadState(state)[photoId])
  if (!photoId) return null
  const idleVariant = video ? 'playable' : undefined
  const variant =
    sendState === SendState.ERROR
      ? 'error'
      : sendState === SendState.STARTED
        ? 'loading'
        : idleVariant
  return <MediaGridItemOverlay progress={progress} variant={variant} />
}
