import type {Database} from '../database/Database.ts'
import {holdingGroupIds, readEvent} from '../events/eventRecords.ts'
import {readGroup} from '../records/groups.ts'
import {notifyPeople} from '../records/notifyPeople.ts'
import {nameOf} from '../records/people.ts'
import type {World} from '../World.ts'
import {chatStatePath, findThread, isPrivate, isTopic, messagePath, readMembers} from './threads.ts'
import type {Message, Thread} from './threads.ts'

const keptFields = [
  'content',
  'contentType',
  'flags',
  'image',
  'imageHeight',
  'imageWidth',
  'media',
  'mentions',
  'ownerId',
  'replyToMessageId',
  'source',
]

const storedPhoto = (
  photoId: string,
  {media = {}, ownerId}: Message,
  creationTimestamp: number,
) => {
  const {contentType = '', dimensionsHeight, dimensionsWidth, url} = media[photoId] ?? {}
  const file = {contentType, dimensionsHeight, dimensionsWidth, url}
  const isVideo = contentType.startsWith('video/')
  return {
    creationTimestamp,
    ownerId,
    photoId,
    ...(isVideo ? {video: file} : {imageHighRes: file, imageLowRes: file, imageMediumRes: file}),
  }
}

/** The groups that hold an event learn that its chat is busy. */
const describeEventActivity = (database: Database, eventId: string, lastMessageAt: number) =>
  Object.fromEntries(
    holdingGroupIds(readEvent(database, eventId) ?? {}).map(groupId => [
      `communityEvents/${groupId}/${eventId}/lastMessageAt`,
      lastMessageAt,
    ]),
  )

/** All that a message changes, in one step. */
export function storeMessage(
  database: Database,
  threadId: string,
  thread: Thread,
  messageId: string,
  message: Message,
  createdAt = Date.now(),
) {
  const stored = Object.fromEntries(keptFields.map(field => [field, message[field]]))
  const changes: Record<string, unknown> = {
    [`${messagePath(threadId, thread)}/${messageId}`]: {...stored, createdAt},
  }
  if (isTopic(thread)) {
    const writer = `threadState/${message.ownerId}/${thread.communityId}/${threadId}`
    // Before the news of it: the writer's other devices would show it as unread.
    changes[`${writer}/lastReadTimestamp`] = createdAt
    changes[`threadStateShared/${thread.communityId}/${threadId}`] = {
      lastActivityTimestamp: createdAt,
      lastUserMessageTimestamp: createdAt,
    }
    database.write(changes)
    return
  }
  changes[`chatActivity/${threadId}`] = createdAt
  for (const userId of Object.keys(readMembers(database, threadId, thread))) {
    const state = chatStatePath(threadId, thread, userId)
    const isOwn = userId === message.ownerId
    changes[`${state}/lastActivityTimestamp`] = createdAt
    changes[`${state}/lastUserMessageTimestamp`] = createdAt
    changes[`${state}/unreadCount`] = isOwn ? 0 : {'.sv': {increment: 1}}
    if (isOwn) changes[`${state}/lastReadTimestamp`] = createdAt
  }
  for (const photoId of Object.keys(message.media ?? {})) {
    changes[`chatPhotos/${threadId}/${photoId}`] = storedPhoto(photoId, message, createdAt)
  }
  if (thread.chatType === 'chatEvent') {
    Object.assign(changes, describeEventActivity(database, threadId, createdAt))
  }
  database.write(changes)
}

const linkOf = (threadId: string, thread: Thread, groupId: string) => {
  if (isPrivate(thread)) return `/directs/${threadId}`
  if (thread.chatType === 'chatEvent') return `/events/${groupId}/${threadId}/chat`
  if (thread.chatType === 'chatBenefit') return `/benefits/${groupId}/${threadId}/chat`
  return `/topics/${groupId}/${threadId}`
}

const audienceOf = (database: Database, threadId: string, thread: Thread) =>
  Object.keys(
    thread.chatType === 'announcement'
      ? (database.read<Record<string, unknown>>(`communityActiveMembers/${thread.communityId}`) ??
          {})
      : readMembers(database, threadId, thread),
  )

export function tellOfMessage(world: World, threadId: string, message: Message) {
  const {database} = world
  const thread = findThread(database, threadId)
  const {content, flags, media, mentions, ownerId = ''} = message
  if (!thread) return
  const event = thread.chatType === 'chatEvent' ? readEvent(database, threadId) : null
  const groupId = thread.communityId || (event ? holdingGroupIds(event)[0] : '') || ''
  const sender = nameOf(database, ownerId)
  const groupName = readGroup(database, groupId)?.communityName
  const place = thread.chatType === 'announcement' ? groupName : thread.name
  const news = {
    body: content || `📷 ${Object.keys(media ?? {}).length}`,
    communityId: groupId || undefined,
    deepLink: linkOf(threadId, thread, groupId),
    notificationType: 'Chat_NewMessage' as const,
    senderId: ownerId,
    threadId,
    threadType: thread.chatType,
    title: place ? `${sender}, ${place}` : sender,
  }
  const audience = audienceOf(database, threadId, thread)
  const mentioned = flags?.announce ? audience : Object.keys(mentions ?? {})
  const inboxId = `thread_${threadId}`
  notifyPeople(world, {
    ...news,
    channelId: 'chatsMentions',
    inboxId,
    inboxPicture: {userId: ownerId},
    userIds: mentioned.filter(userId => audience.includes(userId)),
  })
  notifyPeople(world, {
    ...news,
    channelId: isPrivate(thread) ? 'chatsNewPrivateMessage' : 'chatsNewCommunityMessage',
    userIds: audience.filter(userId => !mentioned.includes(userId)),
  })
  const sendsMail =
    flags?.announce || (thread.chatType === 'announcement' && !flags?.suppressAnnouncementEmail)
  if (sendsMail) world.print(`Mail to ${audience.length} people: ${news.title}: ${news.body}`)
}
