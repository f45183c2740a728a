/*
 * Attaches the listeners for one conversation's content as soon as the caller wants them and both
 * a user and a thread id are known. The thread type decides which listeners are dispatched, and
 * the effect repeats when one of its inputs changes.
 */
import {useQueryClient} from '@tanstack/react-query'
import {useContext, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '../../auth/authSelectors'
import type {ThreadRecord} from '../../chat/chatRecords'
import {
  AttachListenersForOnePrivateChat,
  AttachThreadListeners,
} from '../../chat/content/threadListeners'
import {ThreadTypeUtils} from '../../chat/threadTypes'
import {EventsFirebase} from '../../events/EventsFirebase'
import {CommunityContext} from '../../groups/CommunityContext'
import {useAppDispatch} from '../../store/useAppDispatch'

/** Brings what is unread of a conversation, so that it is there when the conversation opens. */
export const useUnreadListeners = (thread: ThreadRecord, isWanted: boolean) => {
  const {threadId = '', threadSubType, threadType = ''} = thread
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  useEffect(() => {
    // The '' default for a missing thread id is falsy, so such a thread attaches nothing.
    if (!isWanted || !userId || !threadId) return
    if (ThreadTypeUtils.IsEvent(threadType)) dispatch(EventsFirebase.AttachEventListener(threadId))
    // Tested separately from the event check, so an event thread gets its event listener plus one
    // of these two. Only the second kind needs the group and user ids.
    if (ThreadTypeUtils.UsesChatCollections(threadType)) {
      dispatch(AttachListenersForOnePrivateChat({queryClient, threadId, threadSubType, threadType}))
    } else dispatch(AttachThreadListeners({communityId, queryClient, threadId, userId}))
  }, [communityId, dispatch, isWanted, queryClient, threadId, threadSubType, threadType, userId])
}
