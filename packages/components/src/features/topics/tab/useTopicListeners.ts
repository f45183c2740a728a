import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  AttachBenefitChatListeners,
  AttachCommunityChatListeners,
  AttachCommunityPerUserThreadStateListener,
  AttachCommunityThreadStateListener,
  AttachEventChatListeners,
} from '@/model/chat/ChatFirebase'
import {CommunityBenefitsLoaded} from '@/model/chat/threadsActions'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useGroupVersionCheck} from '@/model/groups/useGroupVersionCheck'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Loads the group's conversations and the user's last-read times. */
export const useTopicListeners = (communityId: string, isFocused: boolean) => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  const {data} = useCommunityStateQuery({communityId, enabled: isFocused})
  useGroupVersionCheck('topicsTab', data)
  useEffect(() => {
    const benefits = data?.benefits ?? []
    if (benefits.length > 0) dispatch(CommunityBenefitsLoaded({benefits, communityId}))
  }, [communityId, data, dispatch])
  useEffect(() => {
    if (!communityId || !userId) return
    dispatch(AttachCommunityThreadStateListener(communityId))
    dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
    dispatch(EventsFirebase.CommunityEventChatsListener(communityId))
    dispatch(AttachBenefitChatListeners(userId))
    dispatch(AttachEventChatListeners(userId))
    dispatch(AttachCommunityChatListeners(communityId, userId))
  }, [communityId, dispatch, userId])
}
