import {useContext, useEffect} from 'react'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {AttachChatMembersListener, attachThreadMembersListener} from '@/model/chat/content/members'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Listens to the members of the screen's conversation. */
export const useThreadMembersListener = () => {
  const dispatch = useAppDispatch()
  const {communityId, threadId, threadType} = useContext(ChatScreenContext)
  useEffect(() => {
    if (ThreadTypeUtils.UsesChatCollections(threadType)) {
      dispatch(AttachChatMembersListener(threadId))
    } else if (communityId && threadType) {
      dispatch(attachThreadMembersListener(communityId, threadId))
    }
  }, [communityId, dispatch, threadId, threadType])
}
