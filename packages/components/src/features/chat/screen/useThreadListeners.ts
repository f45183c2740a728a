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

type Place = {
  communityId: string
  isHeld: boolean
  threadId: string
  threadSubType: string
  threadType: string
  userId: string
}

/** How many screens are about a conversation: its details lie above its messages. */
const openScreens = new Map<string, number>()

/** A benefit's chat stands among what its group offers, also for those who never wrote there. */
const useBenefitThread = ({communityId, isHeld, threadType}: Place) => {
  const dispatch = useAppDispatch()
  const enabled = threadType === THREAD_TYPE_BENEFIT && !isHeld
  const {data} = useCommunityStateQuery({communityId, enabled})
  const benefits = enabled ? data?.benefits : undefined
  useEffect(() => {
    if (benefits?.length) dispatch(CommunityBenefitsLoaded({benefits, communityId}))
  }, [benefits, communityId, dispatch])
}

/** Follows the open conversation. What it attaches stays when the screen closes. */
export const useThreadListeners = (place: Place) => {
  useBenefitThread(place)
  const {communityId, isHeld, threadId, threadSubType, threadType, userId} = place
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  // The press that opens the conversation is answered first.
  const isDue = useHasFirstFrame() && threadType !== '' && userId !== ''
  const isChat = ThreadTypeUtils.UsesChatCollections(threadType)
  // A private chat shows nothing before the device knows since when the person belongs to it.
  const joinedAt = useSelector(
    (state: ThreadsRootState) => selectThreadJoinedAtTimestamps(state)[threadId],
  )

  useEffect(() => {
    if (!isDue) return
    const chat = {communityId, threadId, threadType, userId}
    if (isChat) dispatch(ChatFirebase.AttachOneUserChatStateListener(chat))
    else dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
    // Their pictures are those of their people.
    if (threadType === THREAD_TYPE_DIRECT) dispatch(AttachPrivateChatLookupListener(userId))
    if (threadType === THREAD_TYPE_GROUP) dispatch(AttachChatMembersListener(threadId))
    // Tells what they may do here, also if another group is the active one.
    if (communityId) {
      dispatch(MembersFirebase.AttachActiveCommunityMemberListener(communityId, userId))
    }
  }, [communityId, dispatch, isChat, isDue, threadId, threadType, userId])

  useEffect(() => {
    if (!isDue || !isHeld) return
    if (isChat) {
      dispatch(AttachListenersForOnePrivateChat({queryClient, threadId, threadSubType, threadType}))
    } else dispatch(AttachThreadListeners({communityId, queryClient, threadId, userId}))
  }, [
    communityId,
    dispatch,
    isChat,
    isDue,
    isHeld,
    joinedAt,
    queryClient,
    threadId,
    threadSubType,
    threadType,
    userId,
  ])

  // The pictures of a closed chat are of no use to anybody.
  useEffect(() => {
    openScreens.set(threadId, (openScreens.get(threadId) ?? 0) + 1)
    return () => {
      const left = (openScreens.get(threadId) ?? 1) - 1
      openScreens.set(threadId, left)
      if (left === 0) PhotosFirebase.detachPrivateChatPhotoListener(threadId)
    }
  }, [threadId])
}
