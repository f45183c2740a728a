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

/** Milliseconds that somebody has to look before what came last counts as read. */
const glance = 500

/** Marks the conversation as read while it is looked at, and when the person turns away from it. */
export const useReadMark = () => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const isVisible = useAppIsVisible()
  const isFocused = useIsFocused()
  const {communityId, joined, thread, threadId, threadType, userId} = useContext(ChatScreenContext)
  // A poll is no message, but it is new as well.
  const newest = useSelector((state: ThreadsRootState) =>
    Math.max(
      selectThreadLoadedMessagesLatestTimestamp(state)[threadId] ?? 0,
      AllThreadLastUserMessageTimestampsSelector(state)[threadId] ?? 0,
    ),
  )
  // A chat that one only looks into remembers nobody.
  const isKept = joined || !ThreadTypeUtils.UsesChatCollections(threadType)
  const isKnown = thread !== undefined && threadType !== '' && userId !== ''
  const isRead = isFocused && isVisible && isKnown

  const mark = useCallback(() => {
    const place = {communityId, threadId, threadType, userId}
    const marking = isKept
      ? FirebaseUpdateThreadLastReadTimestamp(place)
      : markReadOnThisDevice(threadId)
    // Nobody waits for it, and the next message or visit writes it again.
    dispatch(marking).catch(() => undefined)
  }, [communityId, dispatch, isKept, threadId, threadType, userId])

  // Several messages at once are marked once, and none while the app is out of sight.
  useEffect(() => {
    if (!isRead) return undefined
    let timer: ReturnType<typeof setTimeout> | undefined
    const look = () => {
      clearTimeout(timer)
      if (AppState.currentState !== 'background') timer = setTimeout(mark, glance)
    }
    look()
    const subscription = AppState.addEventListener('change', look)
    return () => {
      clearTimeout(timer)
      subscription.remove()
    }
  }, [isRead, mark, newest])

  useEffect(() => {
    if (!isRead) return undefined
    return () => {
      // One that was left or deleted is not there to be marked.
      if (AllThreadsSelector(store.getState())[threadId]) mark()
    }
  }, [isRead, mark, store, threadId])
}
