import {useContext, useState} from 'react'
import {useStore} from 'react-redux'
import {useSnackbarDispatch} from '../../../ui/overlays/SnackbarContext'
import type {PhotoViewerState} from '../../media/viewer/PhotoViewerState'
import {PhotoViewer} from '../../media/viewer/PhotoViewer'
import {useThreadPhotoRecords} from '../bubbles/media/useThreadPhotoRecords'
import {SortThreadMessages} from '../store/messageChanges'
import {AllThreadMessagesSelector, type ThreadsRootState} from '../threadsSelectors'
import {ChatScreenContext} from './ChatScreenContext'
import {listThreadPhotos} from './threadPhotos'

/** Milliseconds in which the viewer fades. */
const fading = 300

/** Pages through the pictures of the conversation from the pressed one on. */
export const useThreadPhotoViewer = () => {
  const store = useStore<ThreadsRootState>()
  const clearSnackbars = useSnackbarDispatch()
  const photoRecords = useThreadPhotoRecords()
  const {communityId, thread, threadId, threadType} = useContext(ChatScreenContext)
  const [state, setState] = useState<PhotoViewerState>()
  const [isVisible, setIsVisible] = useState(false)

  return {
    close: () => {
      setIsVisible(false)
      clearSnackbars({type: 'clear'})
      setTimeout(() => setState(undefined), fading)
    },
    isVisible,
    open: (photoId: string) => {
      const messages = AllThreadMessagesSelector(store.getState())[threadId] ?? {}
      const oldestFirst = SortThreadMessages(messages)
        .map(([, message]) => message)
        .reverse()
      const photos = listThreadPhotos(oldestFirst, photoRecords)
      const index = photos.findIndex(photo => photo.photoId === photoId)
      if (index < 0) return
      setState({
        albumName: thread?.name ?? '',
        communityId,
        context: 'chat',
        index,
        photos,
        threadId,
        threadType,
      })
      setIsVisible(true)
    },
    state,
  }
}

export function ThreadPhotoViewer({viewer}: {viewer: ReturnType<typeof useThreadPhotoViewer>}) {
  return <PhotoViewer onDismiss={viewer.close} state={viewer.state} visible={viewer.isVisible} />
}
