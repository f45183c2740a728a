import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {ActiveEventContext} from '../../../events/activeEvent/ActiveEventContext'
import type {RootState} from '../../../store/RootState'
import {ChatScreenContext} from '../../screen/ChatScreenContext'
import {AllThreadMembersSelector} from '../../threadsSelectors'
import {ThreadMemberType, ThreadTypeUtils} from '../../threadTypes'

/** Whether the person may call everybody in the conversation. */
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
