import type {MessageRecord, ThreadMember} from '../../../components/src/model/chat/chatRecords.ts'
import type {Database} from '../database/Database.ts'
import {readEvent} from '../events/eventRecords.ts'

/**
 * What the back end itself knows of a conversation, at `threads/$thread`. Topics have it from their
 * group's record; an event's chat needs none.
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
/** Anybody who sees it may join it. */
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

/** The chats that somebody is in, but for topics of a whole group. */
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

/** What one person sees and has read of a chat. */
export function chatStatePath(threadId: string, {chatType, communityId}: Thread, userId: string) {
  const collection =
    chatType === 'chatCommunity'
      ? `community/${communityId}`
      : chatType.replace(/^chat/, '').toLowerCase()
  return `userChatState/${collection}/${userId}/${threadId}`
}
