import {useContext, useState} from 'react'
import {useStore} from 'react-redux'
import {GeneratedAssetShareSheet} from '@/features/media/stories/GeneratedAssetShareSheet'
import {canBeShared, usePhotoStoriesShare} from '@/features/media/stories/usePhotoStoriesShare'
import {PhotoViewer} from '@/features/media/viewer/PhotoViewer'
import type {PhotoViewerState} from '@/features/media/viewer/PhotoViewerState'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {SortThreadMessages} from '@/model/chat/store/messageChanges'
import {AllThreadMessagesSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {useTranslation} from '@/translations/useTranslation'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useThreadPhotoRecords} from '../../bubbles/media/useThreadPhotoRecords'
import {listThreadPhotos} from './threadPhotos'

/** State of the photo viewer, which pages through all photos of the conversation. */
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

type ViewerProps = {viewer: ReturnType<typeof useThreadPhotoViewer>}

export function ThreadPhotoViewer({viewer: {close, isVisible, state}}: ViewerProps) {
  const {t} = useTranslation()
  const store = useStore<ThreadsRootState>()
  const {threadId, threadType} = useContext(ChatScreenContext)
  const [isSharing, openSheet, closeSheet] = useZorviDialogState()
  const {handleStoriesShare, shareSheetProps} = usePhotoStoriesShare({
    logContext: 'Chat',
    onFetchStart: () => {
      close()
      openSheet()
    },
    requestFor: mediaId => {
      const messages = Object.entries(AllThreadMessagesSelector(store.getState())[threadId] ?? {})
      const [messageId] = messages.find(([, {media}]) => media && mediaId in media) ?? []
      if (!messageId) return undefined
      return {
        eventId: threadId,
        mediaId,
        mediaSource: 'ChatMessage',
        messageId,
        type: 'PostEventPhoto',
      }
    },
    loggingParams: {threadId},
  })
  return (
    <>
      <PhotoViewer
        onDismiss={close}
        onStoriesShare={handleStoriesShare}
        state={state}
        storiesShareEnabled={media => ThreadTypeUtils.IsEvent(threadType) && canBeShared(media)}
        visible={isVisible}
      />
      <GeneratedAssetShareSheet
        {...shareSheetProps}
        logContext="Chat"
        onDismiss={closeSheet}
        title={t('events:shareEventContent')}
        visible={isSharing}
      />
    </>
  )
}
