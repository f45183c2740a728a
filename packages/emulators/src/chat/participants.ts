import type {ThreadUpdate} from '../../../components/src/model/chat/chatRecords.ts'
import {listAudienceGroups} from '../content/benefits.ts'
import type {Database} from '../database/Database.ts'
import {newKey} from '../ids.ts'
import {findMember} from '../records/membership.ts'
import {deletedAccountName, hasSettings, nameOf} from '../records/people.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import {chatStatePath, isOpen, readMembers, updatePath} from './threads.ts'
import type {ChatMember, Thread} from './threads.ts'

/** Returns the change that posts an update, such as "Ann joined", between a chat's messages. */
export const buildThreadUpdate = (threadId: string, thread: Thread, update: ThreadUpdate) => ({
  [`${updatePath(threadId, thread)}/${newKey()}`]: {...update, updateTimestamp: Date.now()},
})

const supportName: BilingualText = ['Zorvi Support', 'Zorviサポート']

/**
 * Marks users who left the chat of an event or a benefit themselves, so that they aren't added again or
 * notified of mentions.
 */
export const leaverPath = (threadId: string, userId: string) => `chatLeavers/${threadId}/${userId}`

/** Notification settings of a chat that the user has left, restored when they come back. */
const leftSettingsPath = (threadId: string, userId: string) =>
  `leftChatSettings/${threadId}/${userId}`

/** Finds the other user of a direct chat, even after they have left it. */
export function findPartner(database: Database, threadId: string, userId: string) {
  const lookup = database.read<Record<string, string>>(`chatLookup/${userId}`) ?? {}
  return Object.keys(lookup).find(id => lookup[id] === threadId)
}

/** Lists the direct chats whose partner sees the user's name, including chats that the user has left. */
export const listDirectChatsWith = (database: Database, userId: string) =>
  Object.values(database.read<Record<string, Record<string, string>>>('chatLookup') ?? {}).flatMap(
    ({[userId]: threadId}) => (threadId ? [threadId] : []),
  )

/** Names an unnamed chat after its other members. */
const chatNameFor = (
  database: Database,
  {thread: {chatType, name}, threadId}: {thread: Thread; threadId: string},
  members: Record<string, ChatMember>,
  userId: string,
) => {
  if (name) return name
  const isJapanese = readsJapanese(database, userId)
  // Never an empty name, since the chat list leaves out chats without a name.
  const nameOfOther = (id: string) =>
    hasSettings(database, id) ? nameOf(database, id) : inLanguage(deletedAccountName, isJapanese)
  const partnerId = chatType === 'chatDirect' && findPartner(database, threadId, userId)
  if (partnerId) return nameOfOther(partnerId)
  const others = Object.keys(members).filter(id => id !== userId)
  if (chatType === 'support' && members[userId]?.type !== 'moderator') {
    return inLanguage(supportName, isJapanese)
  }
  const names = others.map(nameOfOther)
  return names.join(isJapanese ? '、' : ', ') || nameOf(database, userId)
}

/** Chats of a benefit that several groups share are listed in the member's own group. */
const findGroupFor = (database: Database, thread: Thread, userId: string) =>
  thread.networkId
    ? listAudienceGroups(database, thread).find(groupId => findMember(database, groupId, userId))
    : thread.communityId

/**
 * Copies a chat's name, picture and other details to its members' chat states, from which devices build their
 * chat list.
 */
export function copyThreadToMembers(
  database: Database,
  threadId: string,
  thread: Thread,
  userIds?: readonly string[],
) {
  const members = readMembers(database, threadId, thread)
  const changes: Record<string, unknown> = {}
  for (const userId of userIds ?? Object.keys(members)) {
    const state = chatStatePath(threadId, thread, userId)
    const fields = {
      chatDescription: thread.description,
      chatImageUrl: thread.imageUrl,
      chatName: chatNameFor(database, {thread, threadId}, members, userId),
      chatSubType: thread.chatSubType,
      chatType: thread.chatType,
      communityId: findGroupFor(database, thread, userId),
    }
    for (const [field, value] of Object.entries(fields)) {
      if ((database.read(`${state}/${field}`) ?? undefined) !== value) {
        changes[`${state}/${field}`] = value
      }
    }
  }
  database.write(changes)
}

export function addToChat(
  database: Database,
  threadId: string,
  thread: Thread,
  userIds: readonly string[],
  {
    byUserId,
    joinedAt = Date.now(),
    type = 'member',
  }: {byUserId?: string; joinedAt?: number; type?: ChatMember['type']} = {},
) {
  const members = readMembers(database, threadId, thread)
  // A user who joins a chat themselves writes only `joinTimestamp`: the rest of their record is added here.
  const added = userIds.filter(userId => !members[userId]?.fullName)
  if (added.length === 0) return
  const changes: Record<string, unknown> = {[`chatMembers/${threadId}/chatType`]: thread.chatType}
  const lastActivity = database.read<number>(`chatActivity/${threadId}`)
  // Event and benefit chats have no activity until somebody writes.
  const isEventOrBenefitChat = thread.chatType === 'chatEvent' || thread.chatType === 'chatBenefit'
  for (const userId of added) {
    const joinTimestamp = members[userId]?.joinTimestamp ?? joinedAt
    const state = chatStatePath(threadId, thread, userId)
    changes[`chatMembers/${threadId}/members/${userId}`] = {
      fullName: nameOf(database, userId),
      joinTimestamp,
      type,
    }
    changes[`${state}/joinedAt`] = joinTimestamp
    changes[`${state}/lastActivityTimestamp`] =
      lastActivity ?? (isEventOrBenefitChat ? null : joinTimestamp)
    changes[`${state}/lastReadTimestamp`] = joinTimestamp
    // Keeps the notification settings that the user had before leaving.
    const previousSettings = database.read(leftSettingsPath(threadId, userId))
    if (previousSettings && !members[userId])
      changes[`${state}/notificationSettings`] = previousSettings
    if (previousSettings) changes[leftSettingsPath(threadId, userId)] = null
    // Event chats post no updates about members: the event's guest list shows them.
    if (thread.chatType === 'chatGroup' || thread.chatType === 'chatCommunity') {
      const isNew = Object.keys(members).length === 0
      const update = {
        updateTargetUserId: userId,
        updateTriggerUserId: byUserId ?? userId,
        updateType: 'member_added',
      } as const
      if (!isNew) Object.assign(changes, buildThreadUpdate(threadId, thread, update))
    }
  }
  database.write(changes)
  // The name of an unnamed chat changes for all of its members.
  copyThreadToMembers(database, threadId, thread, thread.name ? added : undefined)
}

export function removeFromChat(
  database: Database,
  threadId: string,
  thread: Thread,
  userId: string,
  byUserId = userId,
) {
  const members = readMembers(database, threadId, thread)
  if (!members[userId]) return
  const [otherId] = Object.keys(members).filter(id => id !== userId)
  const partnerId = findPartner(database, threadId, userId) ?? otherId
  // Posts an update when somebody leaves a group chat, or is removed from a topic. Leaving a topic oneself
  // posts none. Deleted accounts have no name to show.
  const isPosted =
    database.read(`userSettings/${userId}`) !== null &&
    (thread.chatType === 'chatGroup' ||
      (thread.chatType === 'chatCommunity' && byUserId !== userId))
  const state = chatStatePath(threadId, thread, userId)
  database.write({
    [`chatMembers/${threadId}/members/${userId}`]: null,
    [leftSettingsPath(threadId, userId)]: database.read(`${state}/notificationSettings`),
    [state]: null,
    // It quotes a message, and its link no longer works.
    ...(!isOpen(thread) && {[`inbox/notifications/${userId}/thread_${threadId}`]: null}),
    ...(thread.chatType === 'chatDirect' &&
      partnerId && {[`chatLookup/${userId}/${partnerId}`]: null}),
    ...(isPosted &&
      buildThreadUpdate(threadId, thread, {
        updateTargetUserId: userId,
        updateTriggerUserId: byUserId,
        updateType: 'member_removed',
      })),
  })
  // An unnamed chat is named after its members. The remaining user of a direct chat still sees their
  // partner's name.
  if (!thread.name && thread.chatType !== 'chatDirect') {
    copyThreadToMembers(database, threadId, thread)
  }
}
