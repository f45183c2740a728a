import type {MessageRecord, ThreadMember} from '../../../components/src/model/chat/chatRecords.ts'
import type {Database} from '../database/Database.ts'
import {readEvent} from '../events/eventRecords.ts'

/**
 * The back end's own record of a conversation, at `threads/$thread`. Topics are copied there from their
 * group's record; event chats have none.
 */
export type Thread = {
  chatSubType?: string
  chatType: string
  communityId?: string
  createdAt?: number
  description?: string
  imageUrl?: string
  name?: string
  /** of a benefit that several groups share */
  networkId?: string
  ownerId?: string
}

export type ChatMember = ThreadMember
export type Message = MessageRecord

export const isTopic = ({chatType}: Thread) =>
  chatType === 'communityThread' || chatType === 'announcement'
export const isPrivate = ({chatType}: Thread) =>
  chatType === 'chatDirect' || chatType === 'chatGroup' || chatType === 'support'
/** Whether everybody who can see the conversation may join it. */
export const isOpen = (thread: Thread) => !isPrivate(thread) && thread.chatSubType !== 'private'

export function findThread(database: Database, threadId: string): Thread | null {
  const thread = database.read<Thread>(`threads/${threadId}`)
  if (thread) return thread
  const event = readEvent(database, threadId)
  return event && {chatType: 'chatEvent', name: event.name}
}

export const readMembers = (database: Database, threadId: string, thread: Thread) =>
  database.read<Record<string, ChatMember>>(
    isTopic(thread)
      ? `threadMembers/${thread.communityId}/${threadId}`
      : `chatMembers/${threadId}/members`,
  ) ?? {}

type Memberships = Record<string, {members?: Record<string, ChatMember>}>

/** Lists the chats that the user is a member of, without topics that are open to the whole group. */
export const chatsOf = (database: Database, userId: string) =>
  Object.entries(database.read<Memberships>('chatMembers') ?? {}).flatMap(
    ([threadId, {members = {}}]) => {
      const thread = members[userId] ? findThread(database, threadId) : null
      return thread ? [{thread, threadId}] : []
    },
  )

export const messagePath = (threadId: string, thread: Thread) =>
  isTopic(thread) ? `messages/${thread.communityId}/${threadId}` : `chatMessages/${threadId}`

export const updatePath = (threadId: string, thread: Thread) =>
  isTopic(thread) ? `threadUpdates/${thread.communityId}/${threadId}` : `chatUpdates/${threadId}`

/** Where a user's view of a chat is stored: its name, unread count and settings. */
export function chatStatePath(threadId: string, {chatType, communityId}: Thread, userId: string) {
  const collection =
    chatType === 'chatCommunity'
      ? `community/${communityId}`
      : chatType.replace(/^chat/, '').toLowerCase()
  return `userChatState/${collection}/${userId}/${threadId}`
}
