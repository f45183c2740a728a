import type {Database} from '../database/Database.ts'
import {nameOf} from '../records/people.ts'
import {removeFromChat} from './participants.ts'
import {
  isInChatOnlyByRole,
  makePermanentParticipants,
  listChatsLeftByRoleHolder,
} from './roleHolders.ts'
import {chatsOf, chatStatePath, findThread} from './threads.ts'
import type {ChatMember} from './threads.ts'

type LeftTopic =
  | {isByRole: boolean; isOut?: undefined; member: ChatMember; state: Record<string, unknown>}
  /** The user wasn't in the topic, although one of their roles gives access to it. */
  | {isOut: true}

const listPath = (groupId: string, userId: string) => `lastLeaderTopics/${groupId}/${userId}`

/**
 * Returns the change that stores which private topics a group's last leader is in. Written before they leave,
 * because nobody in these topics could add them again.
 */
export function buildLastLeaderTopics(database: Database, groupId: string, userId: string) {
  const topics = chatsOf(database, userId)
    .filter(({thread}) => thread.chatType === 'chatCommunity' && thread.communityId === groupId)
    .map(({thread, threadId}) => [
      threadId,
      {
        isByRole: isInChatOnlyByRole(database, threadId, userId),
        member: database.read(`chatMembers/${threadId}/members/${userId}`),
        state: database.read(chatStatePath(threadId, thread, userId)),
      },
    ])
  const out = listChatsLeftByRoleHolder(database, groupId, userId).map(threadId => [
    threadId,
    {isOut: true},
  ])
  return {[listPath(groupId, userId)]: Object.fromEntries([...topics, ...out])}
}

/**
 * Restores the private topics that the user had as the group's last leader, with their history, read marks
 * and notification settings. Runs once they lead the group again: the admin role has then added them to all
 * of its topics.
 */
export function restoreLastLeaderTopics(database: Database, groupId: string, userId: string) {
  const list = listPath(groupId, userId)
  const changes: Record<string, unknown> = {[list]: null}
  const topics = Object.entries(database.read<Record<string, LeftTopic>>(list) ?? {})
  for (const [threadId, topic] of topics) {
    const thread = findThread(database, threadId)
    if (!thread) continue
    if (topic.isOut) {
      removeFromChat(database, threadId, thread, userId)
      continue
    }
    const {isByRole, member, state} = topic
    changes[`chatMembers/${threadId}/members/${userId}`] = {
      ...member,
      fullName: nameOf(database, userId),
    }
    changes[chatStatePath(threadId, thread, userId)] = state
    if (!isByRole) makePermanentParticipants(database, threadId, [userId])
  }
  database.write(changes)
}
