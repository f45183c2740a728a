import type {ThreadUpdate} from '../../../components/src/model/chat/chatRecords.ts'
import {audienceOf} from '../content/benefits.ts'
import type {Database} from '../database/Database.ts'
import {newKey} from '../ids.ts'
import {findMember} from '../records/membership.ts'
import {nameOf} from '../records/people.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import {chatStatePath, readMembers, updatePath} from './threads.ts'
import type {ChatMember, Thread} from './threads.ts'

/** A line between the messages. */
export const describeUpdate = (threadId: string, thread: Thread, update: ThreadUpdate) => ({
  [`${updatePath(threadId, thread)}/${newKey()}`]: {...update, updateTimestamp: Date.now()},
})

const supportName: BilingualText = ['Zorvi Support', 'Zorviサポート']

/** Who comes to an event, and has left its chat by themselves. */
export const leaverPath = (eventId: string, userId: string) => `chatLeavers/${eventId}/${userId}`

/** What somebody had chosen for a chat that they are no longer in. */
const leftSettingsPath = (threadId: string, userId: string) =>
  `leftChatSettings/${threadId}/${userId}`

/** With whom somebody has a direct chat, also once the other one has left it. */
export function findPartner(database: Database, threadId: string, userId: string) {
  const lookup = database.read<Record<string, string>>(`chatLookup/${userId}`) ?? {}
  return Object.keys(lookup).find(id => lookup[id] === threadId)
}

/** The direct chats whose other person reads somebody's name there, also those that they have left. */
export const listNamed = (database: Database, userId: string) =>
  Object.values(database.read<Record<string, Record<string, string>>>('chatLookup') ?? {}).flatMap(
    ({[userId]: threadId}) => (threadId ? [threadId] : []),
  )

/** Without any name a chat would be missing from the list, and what was said there with it. */
const goneName: BilingualText = ['Deleted account', '削除されたアカウント']

/** A chat without a name of its own is called after the others in it. */
const chatNameFor = (
  database: Database,
  {thread: {chatType, name}, threadId}: {thread: Thread; threadId: string},
  members: Record<string, ChatMember>,
  userId: string,
) => {
  if (name) return name
  const isJapanese = readsJapanese(database, userId)
  const nameOfOther = (id: string) =>
    database.read(`userSettings/${id}`) === null
      ? inLanguage(goneName, isJapanese)
      : nameOf(database, id)
  const partnerId = chatType === 'chatDirect' && findPartner(database, threadId, userId)
  if (partnerId) return nameOfOther(partnerId)
  const others = Object.keys(members).filter(id => id !== userId)
  if (chatType === 'support' && members[userId]?.type !== 'moderator') {
    return inLanguage(supportName, isJapanese)
  }
  const names = others.map(nameOfOther)
  return names.join(isJapanese ? '、' : ', ') || nameOf(database, userId)
}

/** What several groups share lies in their own group for each. */
const groupFor = (database: Database, thread: Thread, userId: string) =>
  thread.networkId
    ? audienceOf(database, thread).find(groupId => findMember(database, groupId, userId))
    : thread.communityId

/** What a chat's own record says, repeated for each of its people. */
export function repeatThread(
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
      communityId: groupFor(database, thread, userId),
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
  // One who asked for it by themselves has written the time alone.
  const added = userIds.filter(userId => !members[userId]?.fullName)
  if (added.length === 0) return
  const changes: Record<string, unknown> = {[`chatMembers/${threadId}/chatType`]: thread.chatType}
  const lastActivity = database.read<number>(`chatActivity/${threadId}`)
  // The chat of an event or a benefit counts for nothing before somebody writes.
  const isOfFeature = thread.chatType === 'chatEvent' || thread.chatType === 'chatBenefit'
  for (const userId of added) {
    const joinTimestamp = members[userId]?.joinTimestamp ?? joinedAt
    const state = chatStatePath(threadId, thread, userId)
    changes[`chatMembers/${threadId}/members/${userId}`] = {
      fullName: nameOf(database, userId),
      joinTimestamp,
      type,
    }
    changes[`${state}/joinedAt`] = joinTimestamp
    changes[`${state}/lastActivityTimestamp`] = lastActivity ?? (isOfFeature ? null : joinTimestamp)
    changes[`${state}/lastReadTimestamp`] = joinTimestamp
    // A chat that others bring back rings no louder than before.
    const left = database.read(leftSettingsPath(threadId, userId))
    if (left && !members[userId]) changes[`${state}/notificationSettings`] = left
    if (left) changes[leftSettingsPath(threadId, userId)] = null
    // People come and go with an event's guest list, which has a place of its own.
    if (thread.chatType === 'chatGroup' || thread.chatType === 'chatCommunity') {
      const isNew = Object.keys(members).length === 0
      const update = {
        updateTargetUserId: userId,
        updateTriggerUserId: byUserId ?? userId,
        updateType: 'member_added',
      } as const
      if (!isNew) Object.assign(changes, describeUpdate(threadId, thread, update))
    }
  }
  database.write(changes)
  // Without a name of its own, it has another one for everybody now.
  repeatThread(database, threadId, thread, thread.name ? added : undefined)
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
  // A topic is left quietly; those whom others take out of it, and who leaves friends, are told of.
  // An account that was deleted has no name to tell.
  const isTold =
    database.read(`userSettings/${userId}`) !== null &&
    (thread.chatType === 'chatGroup' ||
      (thread.chatType === 'chatCommunity' && byUserId !== userId))
  const state = chatStatePath(threadId, thread, userId)
  database.write({
    [`chatMembers/${threadId}/members/${userId}`]: null,
    [leftSettingsPath(threadId, userId)]: database.read(`${state}/notificationSettings`),
    [state]: null,
    ...(thread.chatType === 'chatDirect' &&
      partnerId && {[`chatLookup/${userId}/${partnerId}`]: null}),
    ...(isTold &&
      describeUpdate(threadId, thread, {
        updateTargetUserId: userId,
        updateTriggerUserId: byUserId,
        updateType: 'member_removed',
      })),
  })
  // The one who is left goes on seeing with whom they talked.
  if (thread.chatType !== 'chatDirect') repeatThread(database, threadId, thread)
}
