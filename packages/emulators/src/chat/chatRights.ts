import {listAudienceGroups} from '../content/benefits.ts'
import type {Database} from '../database/Database.ts'
import {hostingGroupIds, readEvent} from '../events/eventRecords.ts'
import {isEventFor, mayAnnounceAsHost} from '../events/eventRights.ts'
import {hasBlockBetween} from '../records/blocks.ts'
import {isAdmitted} from '../records/admission.ts'
import {isLeader, wasRemovedSince} from '../records/membership.ts'
import {canContact} from '../records/contactRights.ts'
import type {Person} from '../signIn/Accounts.ts'
import {findPartner} from './participants.ts'
import {chatStatePath, isOpen, isPrivate, isTopic, readMembers} from './threads.ts'
import type {Thread} from './threads.ts'

export type ThreadAccess = {
  database: Database
  person: Person | null
  thread: Thread
  threadId: string
}

const belongsToGroup = ({database, person, thread}: ThreadAccess) =>
  person !== null &&
  listAudienceGroups(database, thread).some(
    groupId => isAdmitted(database, groupId, person.userId) || isLeader(database, groupId, person),
  )

export const isParticipant = ({database, person, thread, threadId}: ThreadAccess) =>
  person !== null && person.userId in readMembers(database, threadId, thread)

const isEventChat = ({thread}: ThreadAccess) => thread.chatType === 'chatEvent'

/**
 * Whether the user may read the conversation. Former members of its group lose access, as do people whom the
 * event is no longer for.
 */
export function mayReadThread(access: ThreadAccess) {
  const {database, person, thread, threadId} = access
  if (!person || person.isAnonymous) return false
  if (isPrivate(thread)) return isParticipant(access)
  if (!isEventChat(access)) {
    return belongsToGroup(access) && (isTopic(thread) || isOpen(thread) || isParticipant(access))
  }
  const event = readEvent(database, threadId)
  return event !== null && !event.isDraft && isEventFor(database, threadId, event, person.userId)
}

/** Returns a function that checks whether a user may read the conversation. */
export const isReaderOf =
  (database: Database, threadId: string, thread: Thread) => (userId: string) =>
    mayReadThread({
      database,
      person: {claims: {}, email: '', isAnonymous: false, phoneNumber: '', userId},
      thread,
      threadId,
    })

/**
 * When the user joined the conversation. Group chats and private topics hide earlier messages; all other
 * conversations return 0, and show everything.
 */
export const historyStart = ({database, person, thread, threadId}: ThreadAccess) => {
  const isPartial = thread.chatType === 'chatGroup' || thread.chatSubType === 'private'
  if (!isPartial || !person) return 0
  return database.read<number>(`${chatStatePath(threadId, thread, person.userId)}/joinedAt`) ?? 0
}

/**
 * Whether the user leads the conversation's group, or one of the groups that host the event or share the
 * benefit.
 */
export function isLeaderOfThread({database, person, thread, threadId}: ThreadAccess) {
  const event = thread.chatType === 'chatEvent' ? readEvent(database, threadId) : null
  const groupIds = event ? hostingGroupIds(event) : listAudienceGroups(database, thread)
  return groupIds.some(groupId => isLeader(database, groupId, person))
}

/**
 * Whether the user may manage the topic as its creator. If a leader has removed them from the group since,
 * joining again doesn't restore this.
 */
export function isTopicOwner(
  database: Database,
  threadId: string,
  {communityId: groupId = '', ownerId}: Pick<Thread, 'communityId' | 'ownerId'>,
  userId: string,
) {
  if (ownerId !== userId) return false
  const path = `communities/${groupId}/communityThreads/${threadId}/creationTimestamp`
  return !wasRemovedSince(database, database.read<number>(path) ?? 0, {groupId, userId})
}

const findPartnerOf = ({database, person, thread, threadId}: ThreadAccess) =>
  thread.chatType === 'chatDirect' && person
    ? findPartner(database, threadId, person.userId)
    : undefined

export function isPartnerDeleted(access: ThreadAccess) {
  const otherId = findPartnerOf(access)
  return otherId !== undefined && access.database.read(`userSettings/${otherId}`) === null
}

/**
 * Whether a direct chat no longer takes messages: one user has blocked the other, the other account was
 * deleted, or the other user has left the chat and the sender may not contact them.
 */
export function isDirectChatClosed(access: ThreadAccess) {
  const {database, person, thread, threadId} = access
  const otherId = findPartnerOf(access)
  if (!person || otherId === undefined) return false
  if (hasBlockBetween(database, person.userId, otherId) || isPartnerDeleted(access)) return true
  const isPartnerInChat = otherId in readMembers(database, threadId, thread)
  return !isPartnerInChat && !canContact(database, person.userId, otherId)
}

export function mayWrite(access: ThreadAccess) {
  const {thread} = access
  if (isDirectChatClosed(access)) return false
  if (thread.chatType === 'announcement') return isLeaderOfThread(access)
  return isTopic(thread) ? mayReadThread(access) : isParticipant(access)
}

/** Whether the user may send announcements, which mention and email everybody in the conversation. */
export function mayAnnounce(access: ThreadAccess) {
  const {database, person, thread, threadId} = access
  // The support team may announce in support chats.
  if (!person || (isPrivate(thread) && thread.chatType !== 'support')) return false
  const event = isEventChat(access) ? readEvent(database, threadId) : null
  return (
    isLeaderOfThread(access) ||
    (event !== null && mayAnnounceAsHost(database, event, person.userId)) ||
    readMembers(database, threadId, thread)[person.userId]?.type === 'moderator'
  )
}

/**
 * Whether the user may rename the chat, and add and remove people. In private topics, leaders and moderators
 * may. If there is no moderator, all participants may.
 */
export function mayEditChat(access: ThreadAccess) {
  const {database, person, thread, threadId} = access
  if (!person) return false
  if (thread.chatType === 'chatGroup') return isParticipant(access)
  if (thread.chatType !== 'chatCommunity') return false
  const members = readMembers(database, threadId, thread)
  const isModerated = Object.values(members).some(({type}) => type === 'moderator')
  if (isLeaderOfThread(access)) return true
  return isModerated ? members[person.userId]?.type === 'moderator' : person.userId in members
}

/** Users delete their own messages. Leaders delete anybody's, except in private chats. */
export const mayDelete = (access: ThreadAccess, ownerId: string | undefined) =>
  access.person !== null &&
  (ownerId === access.person.userId || (!isPrivate(access.thread) && isLeaderOfThread(access)))
