import {useFocusEffect} from '@react-navigation/native'
import {useCallback, useContext} from 'react'
import {useStore} from 'react-redux'
import {useAppIsVisible} from '../../../model/navigation/useAppIsVisible'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {FirebaseUpdateThreadLastReadTimestamp} from '../../../model/chat/readMarks'
import {AllThreadsSelector, type ThreadsRootState} from '../../../model/chat/threadsSelectors'
import {ThreadTypeUtils} from '../../../model/chat/threadTypes'
import {ChatScreenContext} from '../../../model/chat/ChatScreenContext'

/** Milliseconds that somebody has to look before a conversation counts as read. */
const glance = 500

/** Marks the conversation as read once it is open, and when the person turns away from it. */
export const useReadMark = () => {
  const dispatch = useAppDispatch()
  const store = useStore<ThreadsRootState>()
  const isVisible = useAppIsVisible()
  const {communityId, joined, thread, threadId, threadType, userId} = useContext(ChatScreenContext)
  // A chat that one only looks into remembers nobody.
  const isKept = joined || !ThreadTypeUtils.UsesChatCollections(threadType)
  const isDue = isVisible && isKept && thread !== undefined && threadType !== '' && userId !== ''

  useFocusEffect(
    useCallback(() => {
      if (!isDue) return undefined
      const mark = () => {
        const place = {communityId, threadId, threadType, userId}
        // Nobody waits for it, and the next visit writes it again.
        dispatch(FirebaseUpdateThreadLastReadTimestamp(place)).catch(() => undefined)
      }
      const timer = setTimeout(mark, glance)
      return () => {
        clearTimeout(timer)
        // One that was left or deleted is not there to be marked.
        if (AllThreadsSelector(store.getState())[threadId]) mark()
      }
    }, [communityId, dispatch, isDue, store, threadId, threadType, userId]),
  )
}
