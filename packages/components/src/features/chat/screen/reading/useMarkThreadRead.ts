import {useIsFocused} from '@react-navigation/native'
import {useCallback, useContext, useEffect} from 'react'
import {AppState} from 'react-native'
import {useSelector, useStore} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseUpdateThreadLastReadTimestamp, markReadOnThisDevice} from '@/model/chat/markAsRead'
import {
  AllThreadLastUserMessageTimestampsSelector,
  AllThreadsSelector,
  selectThreadLoadedMessagesLatestTimestamp,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {useAppIsVisible} from '@/model/navigation/useAppIsVisible'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useHasOverlayInFront} from '@/ui/overlays/layers/openOverlays'

/** Milliseconds until visible messages count as read. */
const readDelay = 500

/** Marks the conversation as read while it is visible, and when the user leaves it. */
export const useMarkThreadRead = () => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const isVisible = useAppIsVisible()
  const isFocused = useIsFocused()
  // A notification may open the conversation behind a form.
  const isCovered = useHasOverlayInFront()
  const {communityId, joined, thread, threadId, threadType, userId} = useContext(ChatScreenContext)
  // The second timestamp includes polls.
  const newest = useSelector((state: ThreadsRootState) =>
    Math.max(
      selectThreadLoadedMessagesLatestTimestamp(state)[threadId] ?? 0,
      AllThreadLastUserMessageTimestampsSelector(state)[threadId] ?? 0,
    ),
  )
  // Conversations that are stored by thread id keep the last-read time of their members only.
  const isSynced = joined || !ThreadTypeUtils.UsesChatCollections(threadType)
  const isKnown = thread !== undefined && threadType !== '' && userId !== ''
  const isRead = isFocused && isVisible && !isCovered && isKnown

  const markRead = useCallback(() => {
    const threadInfo = {communityId, threadId, threadType, userId}
    const marking = isSynced
      ? FirebaseUpdateThreadLastReadTimestamp(threadInfo)
      : markReadOnThisDevice(threadId)
    // Errors are ignored: the next message or visit updates the time again.
    dispatch(marking).catch(() => undefined)
  }, [communityId, dispatch, isSynced, threadId, threadType, userId])

  // Marks several new messages with one write, and none while the app is in the background.
  useEffect(() => {
    if (!isRead) return undefined
    let timer: ReturnType<typeof setTimeout> | undefined
    const scheduleMark = () => {
      clearTimeout(timer)
      if (AppState.currentState !== 'background') timer = setTimeout(markRead, readDelay)
    }
    scheduleMark()
    const subscription = AppState.addEventListener('change', scheduleMark)
    return () => {
      clearTimeout(timer)
      subscription.remove()
    }
  }, [isRead, markRead, newest])

  useEffect(() => {
    if (!isRead) return undefined
    return () => {
      // The user may have left or deleted the conversation.
      if (AllThreadsSelector(store.getState())[threadId]) markRead()
    }
  }, [isRead, markRead, store, threadId])
}
