import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {AllThreadMembersSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_COMMUNITY_V2,
  ThreadMemberType,
} from '@/model/chat/threadTypes'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'

type TopicRights = {
  canDelete: boolean
  /** undefined before it is known who looks after the topic */
  canManage: boolean | undefined
}

/** What the person may do with a topic. */
export const useTopicRights = ({
  communityId = '',
  ownerId,
  threadId = '',
  threadType,
}: ThreadRecord): TopicRights => {
  const userId = useSelector(selectActiveUserId)
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId],
  )
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  const mayCreate = useHasRolePermission({communityId, permission: 'topicsCreate'})
  if (threadType === THREAD_TYPE_COMMUNITY) {
    const isOwn = ownerId === userId
    return {canDelete: isAdmin || isOwn, canManage: isAdmin || (isOwn && mayCreate)}
  }
  if (threadType !== THREAD_TYPE_COMMUNITY_V2) return {canDelete: false, canManage: false}
  if (!members) return {canDelete: false, canManage: undefined}
  const isModerated = Object.values(members).some(({type}) => type === ThreadMemberType.MODERATOR)
  const canManage = !isModerated || members[userId]?.type === ThreadMemberType.MODERATOR
  return {canDelete: isAdmin || canManage, canManage}
}
