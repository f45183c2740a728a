import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {AllThreadMembersSelector} from '@/model/chat/threadsSelectors'
import {ThreadMemberType, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import type {RootState} from '@/model/store/RootState'

/** Whether the user may mention all members with @announce. */
export const useCanAnnounce = () => {
  const {isAdmin, threadId, threadType, userId} = useContext(ChatScreenContext)
  const [{event}] = useContext(ActiveEventContext)
  const isModerator = useSelector(
    (state: RootState) =>
      AllThreadMembersSelector(state)[threadId]?.[userId]?.type === ThreadMemberType.MODERATOR,
  )
  const isHost = ThreadTypeUtils.IsEvent(threadType) && Boolean(event?.hostUserIds?.[userId])
  return isModerator || isHost || (isAdmin && ThreadTypeUtils.IsCommunityBased(threadType))
}
