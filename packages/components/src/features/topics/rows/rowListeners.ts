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

/** Brings what is unread of a conversation, so that it is there when the conversation opens. */
export const useUnreadListeners = (thread: ThreadRecord, isWanted: boolean) => {
  const {threadId = '', threadSubType, threadType = ''} = thread
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  useEffect(() => {
    if (!isWanted || !userId || !threadId) return
    if (ThreadTypeUtils.IsEvent(threadType)) {
      dispatch(EventsFirebase.AttachEventListener(threadId, queryClient))
    }
    if (ThreadTypeUtils.UsesChatCollections(threadType)) {
      dispatch(AttachListenersForOnePrivateChat({queryClient, threadId, threadSubType, threadType}))
    } else dispatch(AttachThreadListeners({communityId, queryClient, threadId, userId}))
  }, [communityId, dispatch, isWanted, queryClient, threadId, threadSubType, threadType, userId])
}

/** A group chat without a picture shows its people, whom the device may not know yet. */
export const useFacesOfChat = (
  {heroImageUrl, threadId = '', threadType}: ThreadRecord,
  isInView: boolean,
) => {
  const dispatch = useAppDispatch()
  const isWanted = isInView && threadType === THREAD_TYPE_GROUP && !heroImageUrl
  useEffect(() => {
    if (isWanted) dispatch(AttachChatMembersListener(threadId))
  }, [dispatch, isWanted, threadId])
}
