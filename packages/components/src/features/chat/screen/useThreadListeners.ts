import {useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {
  AttachCommunityPerUserThreadStateListener,
  AttachPrivateChatLookupListener,
  ChatFirebase,
} from '@/model/chat/ChatFirebase'
import {AttachChatMembersListener} from '@/model/chat/content/members'
import {
  AttachListenersForOnePrivateChat,
  AttachThreadListeners,
} from '@/model/chat/content/threadListeners'
import {CommunityBenefitsLoaded} from '@/model/chat/threadsActions'
import {selectThreadJoinedAtTimestamps, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_GROUP,
  ThreadTypeUtils,
} from '@/model/chat/threadTypes'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {PhotosFirebase} from '@/model/media/PhotosFirebase'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useHasFirstFrame} from '@/ui/layout/useHasFirstFrame'

type ThreadInfo = {
  communityId: string
  isLoaded: boolean
  threadId: string
  threadSubType: string
  threadType: string
  userId: string
}

/** The number of open screens per conversation. The details screen opens above the messages. */
const openScreens = new Map<string, number>()

/**
 * Loads the chat of a benefit from the group's benefits, because users who haven't joined it have no record.
 */
const useBenefitThreads = ({communityId, isLoaded, threadType}: ThreadInfo) => {
  const dispatch = useAppDispatch()
  const enabled = threadType === THREAD_TYPE_BENEFIT && !isLoaded
  const {data} = useCommunityStateQuery({communityId, enabled})
  const benefits = enabled ? data?.benefits : undefined
  useEffect(() => {
    if (benefits?.length) dispatch(CommunityBenefitsLoaded({benefits, communityId}))
  }, [benefits, communityId, dispatch])
}

/**
 * Attaches the listeners of the open conversation. Except for photos, they stay attached when the screen
 * closes.
 */
export const useThreadListeners = (threadInfo: ThreadInfo) => {
  useBenefitThreads(threadInfo)
  const {communityId, isLoaded, threadId, threadSubType, threadType, userId} = threadInfo
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  // Waits for the first frame, so that the screen opens without delay.
  const isReady = useHasFirstFrame() && threadType !== '' && userId !== ''
  const isChat = ThreadTypeUtils.UsesChatCollections(threadType)
  // Private chats load messages since the user joined, so their listeners need this time.
  const joinedAt = useSelector(
    (state: ThreadsRootState) => selectThreadJoinedAtTimestamps(state)[threadId],
  )

  useEffect(() => {
    if (!isReady) return
    const chat = {communityId, threadId, threadType, userId}
    if (isChat) dispatch(ChatFirebase.AttachOneUserChatStateListener(chat))
    else dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
    // These chats show their members' photos.
    if (threadType === THREAD_TYPE_DIRECT) dispatch(AttachPrivateChatLookupListener(userId))
    if (threadType === THREAD_TYPE_GROUP) dispatch(AttachChatMembersListener(threadId))
    // Loads the user's permissions in this group, which may not be the active one.
    if (communityId) {
      dispatch(MembersFirebase.AttachActiveCommunityMemberListener(communityId, userId))
    }
  }, [communityId, dispatch, isChat, isReady, threadId, threadType, userId])

  useEffect(() => {
    if (!isReady || !isLoaded) return
    if (isChat) {
      dispatch(AttachListenersForOnePrivateChat({queryClient, threadId, threadSubType, threadType}))
    } else dispatch(AttachThreadListeners({communityId, queryClient, threadId, userId}))
  }, [
    communityId,
    dispatch,
    isChat,
    isReady,
    isLoaded,
    joinedAt,
    queryClient,
    threadId,
    threadSubType,
    threadType,
    userId,
  ])

  // Detaches the photo listener when the last screen closes.
  useEffect(() => {
    openScreens.set(threadId, (openScreens.get(threadId) ?? 0) + 1)
    return () => {
      const remaining = (openScreens.get(threadId) ?? 1) - 1
      openScreens.set(threadId, remaining)
      if (remaining === 0) PhotosFirebase.detachPrivateChatPhotoListener(threadId)
    }
  }, [threadId])
}
