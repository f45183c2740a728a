import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {audienceOf} from '../content/benefits.ts'
import type {Database} from '../database/Database.ts'
import {holdingGroupIds, readEvent} from '../events/eventRecords.ts'
import {canBeNamed, hasLeftGroupOf, isForRoles} from '../events/eventRights.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {News} from '../notifications/notifyPeople.ts'
import {hasBlocked} from '../records/blocks.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import {filterMailRecipients} from '../mailing/mailableMembers.ts'
import {hasMentionsOff, wantsPush} from '../notifications/notificationSwitches.ts'
import {nameOf} from '../records/people.ts'
import {listAdmitted} from '../records/admission.ts'
import {inLanguage, readsJapanese} from '../records/readerLanguage.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {canBeCalled} from './chatRights.ts'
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
] as const satisfies readonly (keyof Message)[]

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

/** The groups that hold an event learn that its chat is busy, unless it is for some roles only. */
function describeEventActivity(database: Database, eventId: string, lastMessageAt: number) {
  const event = readEvent(database, eventId) ?? {}
  const groupIds = isForRoles(event) ? [] : holdingGroupIds(event)
  return Object.fromEntries(
    groupIds.map(groupId => [`communityEvents/${groupId}/${eventId}/lastMessageAt`, lastMessageAt]),
  )
}

/** Whoever writes, or asks something, brings the conversation to the top of everybody's list. */
export function describeActivity(
  database: Database,
  threadId: string,
  thread: Thread,
  ownerId: string | undefined,
  createdAt: number,
) {
  const changes: Record<string, unknown> = {}
  if (isTopic(thread)) {
    const writer = `threadState/${ownerId}/${thread.communityId}/${threadId}`
    // Before the news of it: the writer's other devices would show it as unread.
    changes[`${writer}/lastReadTimestamp`] = createdAt
    changes[`threadStateShared/${thread.communityId}/${threadId}`] = {
      lastActivityTimestamp: createdAt,
      lastUserMessageTimestamp: createdAt,
    }
    return changes
  }
  changes[`chatActivity/${threadId}`] = createdAt
  for (const userId of Object.keys(readMembers(database, threadId, thread))) {
    const state = chatStatePath(threadId, thread, userId)
    const isOwn = userId === ownerId
    changes[`${state}/lastActivityTimestamp`] = createdAt
    changes[`${state}/lastUserMessageTimestamp`] = createdAt
    changes[`${state}/unreadCount`] = isOwn ? 0 : {'.sv': {increment: 1}}
    if (isOwn) changes[`${state}/lastReadTimestamp`] = createdAt
  }
  if (thread.chatType === 'chatEvent') {
    Object.assign(changes, describeEventActivity(database, threadId, createdAt))
  }
  return changes
}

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
  const photos = isTopic(thread) ? {} : (message.media ?? {})
  database.write({
    [`${messagePath(threadId, thread)}/${messageId}`]: {...stored, createdAt},
    ...describeActivity(database, threadId, thread, message.ownerId, createdAt),
    ...Object.fromEntries(
      Object.keys(photos).map(photoId => [
        `chatPhotos/${threadId}/${photoId}`,
        storedPhoto(photoId, message, createdAt),
      ]),
    ),
  })
}

const linkOf = (threadId: string, thread: Thread, groupId: string) => {
  if (isPrivate(thread)) return ZorviLinks.DirectChats_Chat(threadId)
  if (thread.chatType === 'chatEvent') return ZorviLinks.Event_Chat(groupId, threadId)
  if (thread.chatType === 'chatBenefit') return ZorviLinks.Benefits_Chat(groupId, threadId)
  return ZorviLinks.Topics_OneTopic(groupId, threadId)
}

/** Anybody who was merely asked to an event opens its chat as well, without having agreed to be rung. */
const canBeMentioned = (database: Database, threadId: string, thread: Thread, senderId: string) => {
  const event = thread.chatType === 'chatEvent' ? readEvent(database, threadId) : null
  const isReader = canBeCalled(database, threadId, thread)
  return (userId: string) =>
    isReader(userId) && (!event || canBeNamed(database, threadId, event, {senderId, userId}))
}

/** Whoever has to pay for the group first doesn't read it in their notifications either. */
const listReaders = (database: Database, threadId: string, thread: Thread) =>
  thread.chatType === 'announcement'
    ? listAdmitted(database, thread.communityId ?? '')
    : Object.keys(readMembers(database, threadId, thread)).filter(
        canBeCalled(database, threadId, thread),
      )

/** The groups in which a conversation is read: none for a private one, several for a shared event. */
function groupsOf(database: Database, threadId: string, thread: Thread) {
  const event = thread.chatType === 'chatEvent' ? readEvent(database, threadId) : null
  return event ? holdingGroupIds(event) : audienceOf(database, thread)
}

export function notifyOfMessage(
  world: World,
  threadId: string,
  messageId: string,
  message: Message,
) {
  const {database} = world
  const thread = findThread(database, threadId)
  const {content, flags, media, mentions, ownerId = ''} = message
  if (!thread) return
  const groupIds = groupsOf(database, threadId, thread)
  const sender = nameOf(database, ownerId)
  const groupName = readGroup(database, groupIds[0] ?? '')?.communityName
  const place = thread.chatType === 'announcement' ? groupName : thread.name
  const title: BilingualText = place
    ? [`${sender}, ${place}`, `${sender}（${place}）`]
    : [sender, sender]
  const body = content || `📷 ${Object.keys(media ?? {}).length}`
  const readers = listReaders(database, threadId, thread)
  const mentioned = flags?.announce
    ? readers
    : Object.keys(mentions ?? {}).filter(canBeMentioned(database, threadId, thread, ownerId))

  /** Each in a group of their own, where it is one of several. */
  const own = (userId: string) =>
    groupIds.find(groupId => findMember(database, groupId, userId)) ?? groupIds[0] ?? ''
  const tell = (userIds: string[], way: Pick<News, 'channelId' | 'inboxId' | 'inboxPicture'>) => {
    for (const [groupId, members] of Map.groupBy(userIds, own)) {
      notifyPeople(world, {
        ...way,
        body,
        communityId: groupId || undefined,
        deepLink: linkOf(threadId, thread, groupId),
        messageId,
        notificationType: 'Chat_NewMessage',
        senderId: ownerId,
        threadId,
        threadType: thread.chatType,
        title,
        userIds: members,
      })
    }
  }
  tell(mentioned, {
    channelId: 'chatsMentions',
    inboxId: `thread_${threadId}`,
    inboxPicture: {userId: ownerId},
  })
  const called = new Set(mentioned)
  /** Whoever turned mentions off still hears of new messages, of which this is one. */
  const isLikeOthers = (userId: string) =>
    !called.has(userId) ||
    (hasMentionsOff(database, userId) &&
      !wantsPush(database, userId, {
        channelId: 'chatsMentions',
        communityId: own(userId) || undefined,
        threadId,
        threadType: thread.chatType,
      }))
  tell(readers.filter(isLikeOthers), {
    channelId: isPrivate(thread) ? 'chatsNewPrivateMessage' : 'chatsNewCommunityMessage',
  })
  const sendsMail =
    flags?.announce || (thread.chatType === 'announcement' && !flags?.suppressAnnouncementEmail)
  if (sendsMail) {
    // Whom its notification doesn't reach, its mail spares too.
    const isSpared = (userId: string) =>
      thread.chatType !== 'announcement' &&
      (hasBlocked(database, userId, ownerId) || hasLeftGroupOf(database, threadId, userId))
    const mailed = filterMailRecipients(
      world,
      readers.filter(userId => !isSpared(userId)),
    )
    const headingFor = (userId: string) => inLanguage(title, readsJapanese(database, userId))
    for (const [heading, {length}] of Map.groupBy(mailed, headingFor)) {
      world.sendMail(`${length} people`, `${heading}: ${body}`)
    }
  }
}
