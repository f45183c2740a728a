import type {ThreadRecord, ThreadUpdate} from '../../../components/src/model/chat/chatRecords.ts'
import {listAudienceGroups, isInAudience} from '../content/benefits.ts'
import type {Database, Path} from '../database/Database.ts'
import {
  isInterested,
  readAllEvents,
  readAnswer,
  readAttendance,
  readEvent,
} from '../events/eventRecords.ts'
import {isEventFor, isForRoles} from '../events/eventRights.ts'
import {notifyOfJoiners} from '../notifications/notifyOfMembers.ts'
import {hasBlocked} from '../records/blocks.ts'
import {findMember} from '../records/membership.ts'
import {nameOf, publicSettingFields} from '../records/people.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {isTopicOwner} from './chatRights.ts'
import {replaceWithTombstone} from './deleteMessage.ts'
import {
  addToChat,
  buildThreadUpdate,
  leaverPath,
  listDirectChatsWith,
  removeFromChat,
  copyThreadToMembers,
} from './participants.ts'
import {removeConversation} from './removeConversation.ts'
import {updateRoleChats, addUnblockedRoleHolders} from './roleHolders.ts'
import {chatsOf, findThread, isTopic, readMembers} from './threads.ts'
import type {ChatMember, Thread} from './threads.ts'

type Group = {announcementThreadId?: string; communityThreads?: Record<string, ThreadRecord>}

const editedFields = [
  ['description', 'notes_updated'],
  ['imageUrl', 'hero_image_updated'],
  ['name', 'title_updated'],
] as const

/**
 * Copies a group's topics to `threads/`, where messages, reactions and polls look up a topic's group by its
 * id. Edits of a topic are posted as updates between its messages.
 */
function indexTopics(database: Database, groupId: string) {
  const group = database.read<Group>(`communities/${groupId}`)
  if (!group) return
  const changes: Record<string, unknown> = {}
  const index = (threadId: string, thread: Thread, editorId?: string) => {
    const storedThread = database.read<Thread>(`threads/${threadId}`)
    const edits = editedFields.filter(
      ([field]) => (storedThread?.[field] ?? '') !== (thread[field] ?? ''),
    )
    if (storedThread?.communityId === groupId && edits.length === 0) return
    changes[`threads/${threadId}`] = thread
    if (!storedThread) return
    for (const [, updateType] of edits) {
      const update = {updateTriggerUserId: editorId, updateType}
      Object.assign(changes, buildThreadUpdate(threadId, thread, update))
    }
  }
  if (group.announcementThreadId) {
    index(group.announcementThreadId, {chatType: 'announcement', communityId: groupId})
  }
  for (const [threadId, topic] of Object.entries(group.communityThreads ?? {})) {
    const {heroImageUrl: imageUrl, lastUpdateUserId, name, notes: description, ownerId} = topic
    const thread = {chatType: 'communityThread', communityId: groupId, name, ownerId}
    index(threadId, {...thread, description, imageUrl}, lastUpdateUserId)
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/**
 * Adds a topic's subscriber to its member list, or removes them. Returns the topic when the user joins it for
 * the first time today, so that others can be notified.
 */
function updateSubscriberList(world: World, userId: string, groupId: string, threadId: string) {
  const {database} = world
  const state = database.read<{currentState?: string; currentStateTimestamp?: number}>(
    `threadState/${userId}/${groupId}/${threadId}`,
  )
  const path = `threadMembers/${groupId}/${threadId}/${userId}`
  const isListed = database.read(path) !== null
  const isJoined = state?.currentState === 'subscribed'
  if (isJoined === isListed) return null
  const thread = findThread(database, threadId)
  const isFirstJoin =
    isJoined && world.rateLimiter.consume('arrivalsInOnePlace', `${threadId} ${userId}`)
  const member: ChatMember = {
    fullName: nameOf(database, userId),
    joinTimestamp: state?.currentStateTimestamp ?? Date.now(),
    type: thread && isTopicOwner(database, threadId, thread, userId) ? 'moderator' : 'member',
  }
  const update: ThreadUpdate = {
    updateTargetUserId: userId,
    updateTriggerUserId: userId,
    updateType: 'member_added',
  }
  // Leaving a topic posts no update.
  const isPosted = isFirstJoin && thread && thread.ownerId !== userId
  database.write({
    [path]: isJoined ? member : null,
    ...(isPosted && buildThreadUpdate(threadId, thread, update)),
  })
  return isFirstJoin ? thread : null
}

const isEventOpenTo = (database: Database, eventId: string, userId: string) => {
  const event = readEvent(database, eventId)
  return event !== null && isEventFor(database, eventId, event, userId)
}

/** Adds hosts and users who are going or interested to the event's chat, and removes the others. */
function updateEventChatMembers(database: Database, eventId: string, userIds: Iterable<string>) {
  const thread = findThread(database, eventId)
  if (!thread) return
  const attendeeIds: string[] = []
  for (const userId of userIds) {
    const answer = readAnswer(database, eventId, userId)
    const isComing = isInterested(answer) || answer?.hosting
    const hasLeft = database.read(leaverPath(eventId, userId)) !== null
    if (isComing && isEventOpenTo(database, eventId, userId)) {
      // Users who left the chat themselves are not added again when they change their RSVP.
      if (!hasLeft) attendeeIds.push(userId)
    } else if (answer?.going !== 'invited') {
      removeFromChat(database, eventId, thread, userId)
      if (hasLeft) database.write({[leaverPath(eventId, userId)]: null})
    }
  }
  addToChat(database, eventId, thread, attendeeIds)
}

/**
 * Removes the user from an event's chat if they no longer have access to the event. As a chat member, they
 * would still be notified of each message.
 */
function removeFromClosedEventChat(database: Database, eventId: string, userId: string) {
  const thread = findThread(database, eventId)
  if (thread?.chatType !== 'chatEvent' || isEventOpenTo(database, eventId, userId)) return
  removeFromChat(database, eventId, thread, userId)
}

const removeFromClosedEventChats = (database: Database, userId: string) => {
  for (const {threadId} of chatsOf(database, userId))
    removeFromClosedEventChat(database, threadId, userId)
}

function removeOutsidersFromEventChat(database: Database, eventId: string) {
  for (const userId of Object.keys(readMembers(database, eventId, {chatType: 'chatEvent'}))) {
    removeFromClosedEventChat(database, eventId, userId)
  }
}

function deleteMessageContent(world: World, threadId: string, deletionId: string) {
  const {database} = world
  const thread = findThread(database, threadId)
  const deletion = database.read<{messageId?: string; type?: string}>(
    `deletions/privateChatScoped/${threadId}/${deletionId}`,
  )
  if (!thread || !deletion?.messageId || deletion.type) return
  replaceWithTombstone(world, {messageId: deletion.messageId, thread, threadId})
}

function updateNameInChats(database: Database, userId: string) {
  const fullName = nameOf(database, userId)
  for (const {thread, threadId} of chatsOf(database, userId)) {
    const path = `chatMembers/${threadId}/members/${userId}/fullName`
    if (database.read(path) === fullName) continue
    database.write({[path]: fullName})
    if (!thread.name) copyThreadToMembers(database, threadId, thread)
  }
  for (const threadId of listDirectChatsWith(database, userId)) {
    const thread = findThread(database, threadId)
    if (thread) copyThreadToMembers(database, threadId, thread)
  }
  const topics = database.read<Record<string, Record<string, object>>>('threadMembers') ?? {}
  const namePaths = Object.entries(topics)
    .flatMap(([groupId, ofGroup]) => Object.keys(ofGroup).map(id => `${groupId}/${id}/${userId}`))
    .map(memberPath => `threadMembers/${memberPath}/fullName`)
    .filter(path => ![null, fullName].includes(database.read<string>(path)))
  if (namePaths.length > 0)
    database.write(Object.fromEntries(namePaths.map(path => [path, fullName])))
}

function removeFromGroupChats(database: Database, groupId: string, userId: string) {
  for (const {thread, threadId} of chatsOf(database, userId)) {
    if (!listAudienceGroups(database, thread).includes(groupId)) continue
    // The chat of a benefit that several groups share is now listed in another of the user's groups.
    if (isInAudience(database, thread, userId))
      copyThreadToMembers(database, threadId, thread, [userId])
    else removeFromChat(database, threadId, thread, userId)
  }
  removeFromClosedEventChats(database, userId)
  const topics = database.read<Record<string, unknown>>(`threadState/${userId}/${groupId}`) ?? {}
  if (Object.keys(topics).length > 0) {
    database.write({
      [`threadState/${userId}/${groupId}`]: null,
      ...Object.fromEntries(
        Object.keys(topics).map(id => [`threadMembers/${groupId}/${id}/${userId}`, null]),
      ),
    })
  }
}

const handleChange = (world: World, [area, first, second, third, fourth, fifth]: Path) => {
  const {database} = world
  if (!first) return
  switch (area) {
    case 'chatMembers':
      if (second === 'members' && third && fourth === 'joinTimestamp') {
        const thread = findThread(database, first)
        if (thread && database.get(['chatMembers', first, second, third, fourth])) {
          addToChat(database, first, thread, [third])
          database.write({[leaverPath(first, third)]: null})
        }
      }
      break
    case 'communities':
      if (!second || second === 'announcementThreadId' || second === 'communityThreads') {
        indexTopics(database, first)
      }
      break
    case 'communityMembers':
      if (second && !third && !findMember(database, first, second)) {
        removeFromGroupChats(database, first, second)
      }
      break
    case 'communityRoleMembers':
      updateRoleChats(database, first, second)
      for (const {event, eventId} of readAllEvents(database)) {
        if (event.communityId === first && isForRoles(event))
          removeOutsidersFromEventChat(database, eventId)
      }
      break
    case 'deletions':
      if (first === 'privateChatScoped' && second && third)
        deleteMessageContent(world, second, third)
      break
    case 'events':
    case 'threads': {
      const threadId = area === 'threads' ? first : second
      const field = area === 'threads' ? second : third
      const thread = threadId && field !== 'promotionMediaStatus' && findThread(database, threadId)
      if (area === 'events' && thread) removeOutsidersFromEventChat(database, threadId)
      if (area === 'events' && threadId && !third && !thread) {
        removeConversation(world, {thread: {chatType: 'chatEvent'}, threadId})
      }
      if (thread && !isTopic(thread)) copyThreadToMembers(database, threadId, thread)
      break
    }
    case 'threadState':
      if (second && third && (!fourth || fourth === 'currentState') && !fifth) {
        const joined = updateSubscriberList(world, first, second, third)
        // Only the user's own subscription writes the `currentState` field alone; the back end writes the
        // whole record.
        if (joined && fourth) notifyOfJoiners(world, third, joined, {userIds: [first]})
      }
      break
    case 'userBlocks':
      if (second) {
        removeFromClosedEventChats(database, second)
        if (!hasBlocked(database, first, second)) addUnblockedRoleHolders(database, [first, second])
      } else addUnblockedRoleHolders(database, [first])
      break
    case 'userSettings':
      if (!second || publicSettingFields.has(second)) updateNameInChats(database, first)
      break
  }
}

/**
 * Notifies the members of a private topic about people who were added to it, with one notification for all
 * that were added at once.
 */
function notifyOfAddedMembers(world: World, paths: readonly Path[]) {
  const {database} = world
  const arrivals = paths.flatMap(([area, threadId, updateId, field]) => {
    if (area !== 'chatUpdates' || !threadId || !updateId || field) return []
    const update = database.read<ThreadUpdate>(`chatUpdates/${threadId}/${updateId}`)
    const {
      updateTargetUserId: userId = '',
      updateTriggerUserId: byUserId,
      updateType,
    } = update ?? {}
    return updateType === 'member_added' ? {byUserId, threadId, userId} : []
  })
  for (const [threadId, joined] of Map.groupBy(arrivals, arrival => arrival.threadId)) {
    const thread = findThread(database, threadId)
    if (thread?.chatType !== 'chatCommunity') continue
    const userIds = joined
      .map(({userId}) => userId)
      .filter(userId => world.rateLimiter.consume('arrivalsInOnePlace', `${threadId} ${userId}`))
    notifyOfJoiners(world, threadId, thread, {byUserId: joined[0]?.byUserId, userIds})
  }
}

export const onChatsChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  notifyOfAddedMembers(world, paths)
  const attendees = new Map<string, Set<string>>()
  const checkedRoles = new Set<string>()
  for (const path of paths) {
    const [area, , eventId, userId] = path
    if (area === 'communityRoleMembers') {
      // Once per role, not per holder, because it checks all guests of the group's events for roles.
      const role = path.slice(1, 3).join('/')
      if (!checkedRoles.has(role)) handleChange(world, path)
      checkedRoles.add(role)
    } else if (area !== 'eventAttendance' || !eventId) handleChange(world, path)
    else {
      const userIds = attendees.get(eventId) ?? new Set()
      const changed = userId ? [userId] : Object.keys(readAttendance(database, eventId))
      attendees.set(eventId, userIds.union(new Set(changed)))
    }
  }
  for (const [eventId, userIds] of attendees) updateEventChatMembers(database, eventId, userIds)
}
