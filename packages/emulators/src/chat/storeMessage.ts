import type {MediaRecord} from '../../../components/src/model/media/mediaRecords.ts'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {isRecord} from '../checks.ts'
import {listAudienceGroups} from '../content/benefits.ts'
import type {Database} from '../database/Database.ts'
import {hostingGroupIds, readEvent} from '../events/eventRecords.ts'
import {
  findOwnGroup,
  hasLeftGroupOf,
  isForRoles,
  isMentionableInEvent,
} from '../events/eventRights.ts'
import {readSize} from '../media/pictureSize.ts'
import {makeRenditions, storeThumbnail} from '../media/renditions.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {AppNotification} from '../notifications/notifyPeople.ts'
import {hasBlocked} from '../records/blocks.ts'
import {readGroup} from '../records/groups.ts'
import {filterMailRecipients} from '../mailing/mailableMembers.ts'
import {hasMentionsOff, wantsPush} from '../notifications/notificationSwitches.ts'
import {nameOf} from '../records/people.ts'
import {listAdmitted} from '../records/admission.ts'
import {inLanguage, readsJapanese} from '../records/readerLanguage.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {isReaderOf} from './chatRights.ts'
import {leaverPath} from './participants.ts'
import {chatStatePath, findThread, isPrivate, isTopic, messagePath, readMembers} from './threads.ts'
import type {Message, Thread} from './threads.ts'

const storedFields = [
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

/** The smaller copies of a message's photos and the preview images of its videos, by photo id. */
type Previews = Readonly<Record<string, MediaRecord>>

const buildPhotoRecord = (
  photoId: string,
  {media = {}, ownerId}: Message,
  preview: MediaRecord | undefined,
  creationTimestamp: number,
) => {
  const {contentType = '', dimensionsHeight, dimensionsWidth, url} = media[photoId] ?? {}
  const file = {contentType, dimensionsHeight, dimensionsWidth, url}
  const original = contentType.startsWith('video/')
    ? {video: file}
    : {imageHighRes: file, imageLowRes: file, imageMediumRes: file}
  return {...original, ...preview, creationTimestamp, ownerId, photoId}
}

/**
 * Stores smaller copies of the sender's photos, as in albums, and the preview images that the sender's device has
 * created for videos.
 */
export async function storePreviews(
  world: World,
  {media = {}, ownerId}: Message,
  stills: Record<string, unknown>,
): Promise<Previews> {
  const previews = Object.entries(media).map(async ([photoId, medium]) => {
    const file = [...world.files.values()].find(
      ({ownerId: uploaderId, token}) =>
        uploaderId === ownerId && medium.url?.includes(`token=${token}`),
    )
    if (!file) return []
    if (!file.contentType.startsWith('video')) {
      const size = readSize(medium.dimensionsHeight, medium.dimensionsWidth)
      return [[photoId, await makeRenditions(world, file, size)]]
    }
    const still = stills[photoId]
    const imageHighRes = isRecord(still) && storeThumbnail(world, file, still)
    return imageHighRes ? [[photoId, {imageHighRes}]] : []
  })
  return Object.fromEntries((await Promise.all(previews)).flat()) as Previews
}

/** Topics have no photo records, so their messages contain the address of a small copy. */
const withThumbnails = (media: NonNullable<Message['media']>, previews: Previews) =>
  Object.fromEntries(
    Object.entries(media).map(([photoId, medium]) => {
      const {imageHighRes, imageMediumRes = imageHighRes} = previews[photoId] ?? {}
      const isSmaller = imageMediumRes && imageMediumRes.url !== medium.url
      return [photoId, {...medium, ...(isSmaller && {thumbnail: imageMediumRes})}]
    }),
  )

/**
 * Returns the changes that update the time of the last message in the event lists of the hosting groups.
 * Events that are limited to roles aren't in these lists.
 */
function buildEventActivityChanges(database: Database, eventId: string, lastMessageAt: number) {
  const event = readEvent(database, eventId) ?? {}
  const groupIds = isForRoles(event) ? [] : hostingGroupIds(event)
  return Object.fromEntries(
    groupIds.map(groupId => [`communityEvents/${groupId}/${eventId}/lastMessageAt`, lastMessageAt]),
  )
}

/**
 * Returns the changes that move a conversation to the top of its members' chat lists after a new message or
 * poll.
 */
export function buildActivityChanges(
  database: Database,
  threadId: string,
  thread: Thread,
  ownerId: string | undefined,
  createdAt: number,
) {
  const changes: Record<string, unknown> = {}
  if (isTopic(thread)) {
    const statePath = `threadState/${ownerId}/${thread.communityId}/${threadId}`
    // Keeps the sender's other devices from showing the topic as unread.
    changes[`${statePath}/lastReadTimestamp`] = createdAt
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
    Object.assign(changes, buildEventActivityChanges(database, threadId, createdAt))
  }
  return changes
}

/** Stores a message, its photos and the chat's new activity in one write. */
export function storeMessage(
  database: Database,
  threadId: string,
  thread: Thread,
  messageId: string,
  message: Message,
  {createdAt = Date.now(), previews = {}}: {createdAt?: number; previews?: Previews} = {},
) {
  const stored = Object.fromEntries(storedFields.map(field => [field, message[field]]))
  const media = message.media && withThumbnails(message.media, previews)
  const photos = isTopic(thread) ? {} : (message.media ?? {})
  database.write({
    [`${messagePath(threadId, thread)}/${messageId}`]: {...stored, createdAt, media},
    ...buildActivityChanges(database, threadId, thread, message.ownerId, createdAt),
    ...Object.fromEntries(
      Object.keys(photos).map(photoId => [
        `chatPhotos/${threadId}/${photoId}`,
        buildPhotoRecord(photoId, message, previews[photoId], createdAt),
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

/** Whether the user has left a conversation that they can still read. */
const hasLeftOpenChat = (database: Database, threadId: string, thread: Thread, userId: string) =>
  isTopic(thread)
    ? database.read(`threadState/${userId}/${thread.communityId}/${threadId}/currentState`) ===
      'archived'
    : database.read(leaverPath(threadId, userId)) !== null

/**
 * Returns a function that checks whether a user is notified of a mention. Users who have left the conversation,
 * or are only invited to an event, can open the chat, but aren't notified.
 */
const isNotifiedOfMention = (
  database: Database,
  threadId: string,
  thread: Thread,
  senderId: string,
) => {
  const event = thread.chatType === 'chatEvent' ? readEvent(database, threadId) : null
  const isReader = isReaderOf(database, threadId, thread)
  return (userId: string) =>
    isReader(userId) &&
    !hasLeftOpenChat(database, threadId, thread, userId) &&
    (!event || isMentionableInEvent(database, threadId, event, {senderId, userId}))
}

/**
 * The users who are notified of messages. Leaves out members without access, such as those who haven't paid.
 */
const listReaders = (database: Database, threadId: string, thread: Thread) =>
  thread.chatType === 'announcement'
    ? listAdmitted(database, thread.communityId ?? '')
    : Object.keys(readMembers(database, threadId, thread)).filter(
        isReaderOf(database, threadId, thread),
      )

/** The groups that have the conversation: none for a private one, several for a shared event. */
function groupsOf(database: Database, threadId: string, thread: Thread) {
  const event = thread.chatType === 'chatEvent' ? readEvent(database, threadId) : null
  return event ? hostingGroupIds(event) : listAudienceGroups(database, thread)
}

/** The text of a notification about a message that has only photos or videos. */
function describeMedia(media: Message['media'] = {}): BilingualText {
  const all = Object.values(media)
  const {length} = all
  const ending = length === 1 ? '' : 's'
  const videos = all.filter(({contentType}) => contentType?.startsWith('video/'))
  if (videos.length === 0) return [`📷 ${length} photo${ending}`, `📷 写真${length}枚`]
  if (videos.length === length) return [`📷 ${length} video${ending}`, `📷 動画${length}本`]
  return [`📷 ${length} photos and videos`, `📷 写真と動画${length}件`]
}

export function notifyOfMessage(
  world: World,
  threadId: string,
  messageId: string,
  message: Message & {isPoll?: boolean},
) {
  const {database} = world
  const thread = findThread(database, threadId)
  const {content, flags, isPoll, media, mentions, ownerId = ''} = message
  if (!thread) return
  const groupIds = groupsOf(database, threadId, thread)
  const sender = nameOf(database, ownerId)
  const groupName = readGroup(database, groupIds[0] ?? '')?.communityName
  const chatName = thread.chatType === 'announcement' ? groupName : thread.name
  // A message to several people must not look like a private one.
  const [englishName, japaneseName] =
    !chatName && thread.chatType === 'chatGroup' ? ['group chat', 'グループ'] : [chatName, chatName]
  const title: BilingualText = [
    englishName ? `${sender}, ${englishName}` : sender,
    japaneseName ? `${sender}（${japaneseName}）` : sender,
  ]
  const text = content || describeMedia(media)
  const body: BilingualText | string = isPoll ? [`Poll: ${content}`, `投票：${content}`] : text
  const readers = listReaders(database, threadId, thread)
  const mentioned = flags?.announce
    ? readers
    : Object.keys(mentions ?? {}).filter(isNotifiedOfMention(database, threadId, thread, ownerId))

  /** The user's own group, if several groups have the conversation. */
  const findGroupOf = (userId: string) =>
    findOwnGroup(database, groupIds, userId) ?? groupIds[0] ?? ''
  const notify = (
    userIds: string[],
    options: Pick<AppNotification, 'channelId' | 'inboxId' | 'inboxPicture'>,
  ) => {
    for (const [groupId, members] of Map.groupBy(userIds, findGroupOf)) {
      notifyPeople(world, {
        ...options,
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
  notify(mentioned, {
    channelId: 'chatsMentions',
    inboxId: `thread_${threadId}`,
    inboxPicture: {userId: ownerId},
  })
  const mentionedIds = new Set(mentioned)
  /**
   * Users who were notified of the mention don't also get the ordinary notification. Users who have turned
   * mentions off get it, unless the chat's own setting turned them on again.
   */
  const getsMessageNotification = (userId: string) =>
    !mentionedIds.has(userId) ||
    (hasMentionsOff(database, userId) &&
      !wantsPush(database, userId, {
        channelId: 'chatsMentions',
        communityId: findGroupOf(userId) || undefined,
        threadId,
        threadType: thread.chatType,
      }))
  notify(readers.filter(getsMessageNotification), {
    channelId: isPrivate(thread) ? 'chatsNewPrivateMessage' : 'chatsNewCommunityMessage',
  })
  const sendsMail =
    flags?.announce || (thread.chatType === 'announcement' && !flags?.suppressAnnouncementEmail)
  if (sendsMail) {
    // Users who have blocked the sender or left the group get no email either.
    const isExcludedFromMail = (userId: string) =>
      userId === ownerId ||
      (thread.chatType !== 'announcement' &&
        (hasBlocked(database, userId, ownerId) || hasLeftGroupOf(database, threadId, userId)))
    const mailed = filterMailRecipients(
      world,
      readers.filter(userId => !isExcludedFromMail(userId)),
    )
    const compose = (userId: string) => {
      const isJapanese = readsJapanese(database, userId)
      const link = world.pageOrigin + linkOf(threadId, thread, findGroupOf(userId))
      return `${inLanguage(title, isJapanese)}: ${inLanguage(body, isJapanese)}\n${link}`
    }
    for (const [mail, {length}] of Map.groupBy(mailed, compose)) {
      world.sendMail(`${length} people`, mail)
    }
  }
}
