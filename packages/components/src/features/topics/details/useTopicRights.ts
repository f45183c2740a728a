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
  /** Whether the back end accepts changes; undefined until the topic's members have loaded. */
  canEdit: boolean | undefined
  /** Whether the topic's page offers the editor. A moderated topic offers it to its moderators only. */
  canManage: boolean
}

/** What the user may do with a topic. */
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
    const canManage = isAdmin || (isOwn && mayCreate)
    return {canDelete: isAdmin || isOwn, canEdit: canManage, canManage}
  }
  if (threadType !== THREAD_TYPE_COMMUNITY_V2) {
    return {canDelete: false, canEdit: false, canManage: false}
  }
  if (!members) return {canDelete: false, canEdit: undefined, canManage: false}
  const isModerated = Object.values(members).some(({type}) => type === ThreadMemberType.MODERATOR)
  const canManage = !isModerated || members[userId]?.type === ThreadMemberType.MODERATOR
  const canEdit = isAdmin || canManage
  return {canDelete: canEdit, canEdit, canManage}
}
