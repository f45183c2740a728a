/*
 * Starts the data listeners that a conversation's row in a list depends on. Both hooks take the
 * thread and a flag, and dispatch from an effect, so rendering a row has no side effect by itself.
 * The effects run again when the flag or one of the ids changes, which is how a row that was
 * skipped at first gets its data later.
 */
import {useQueryClient} from '@tanstack/react-query'
import {useContext, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {AttachChatMembersListener} from '@/model/chat/content/members'
import {
  AttachListenersForOnePrivateChat,
  AttachThreadListeners,
} from '@/model/chat/content/threadListeners'
import {THREAD_TYPE_GROUP, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Loads unread messages before the user opens the conversation. */
export const useUnreadListeners = (thread: ThreadRecord, isEnabled: boolean) => {
  const {threadId = '', threadSubType, threadType = ''} = thread
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  useEffect(() => {
    // A missing thread id was defaulted to '' above and stops here too. Once a user id arrives,
    // the effect runs again and attaches.
    if (!isEnabled || !userId || !threadId) return
    // There is no return in this branch: an event also gets one of the two thread listeners below.
    if (ThreadTypeUtils.IsEvent(threadType)) {
      dispatch(EventsFirebase.AttachEventListener(threadId, queryClient))
    }
    if (ThreadTypeUtils.UsesChatCollections(threadType)) {
      dispatch(AttachListenersForOnePrivateChat({queryClient, threadId, threadSubType, threadType}))
    } else dispatch(AttachThreadListeners({communityId, queryClient, threadId, userId}))
  }, [communityId, dispatch, isEnabled, queryClient, threadId, threadSubType, threadType, userId])
}

/** Loads the members of a group chat without an image, whose photos are shown instead. */
export const useGroupChatMembers = (
  {heroImageUrl, threadId = '', threadType}: ThreadRecord,
  isInView: boolean,
) => {
  const dispatch = useAppDispatch()
  // An empty image URL counts as no image. A group chat with an image stays disabled even while in
  // view.
  const isEnabled = isInView && threadType === THREAD_TYPE_GROUP && !heroImageUrl
  useEffect(() => {
    if (isEnabled) dispatch(AttachChatMembersListener(threadId))
  }, [dispatch, isEnabled, threadId])
}
