import {useSelector} from 'react-redux'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {SendState} from '@/model/store/sendState'
import {
  selectPendingUploadProgress,
  selectPendingUploadState,
  type UiRootState,
} from '@/model/store/uiSelectors'
import {MediaGridItemOverlay} from '../grid/MediaGridItemOverlay'

/** How the upload of an album's photo or video goes. It follows that one alone. */
export function MediaAlbumUploadOverly({photoId = '', video}: MediaRecord) {
  const progress = useSelector((state: UiRootState) => selectPendingUploadProgress(state)[photoId])
  const sendState = useSelector((state: UiRootState) => selectPendingUploadState(state)[photoId])
  if (!photoId) return null
  const resting = video ? 'playable' : undefined
  const variant =
    sendState === SendState.ERROR ? 'error' : sendState === SendState.STARTED ? 'loading' : resting
  return <MediaGridItemOverlay progress={progress} variant={variant} />
}
