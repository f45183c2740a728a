import type {PollRecord} from '../../../components/src/model/chat/chatRecords.ts'
import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import type {Database} from '../database/Database.ts'
import {filesOf} from '../media/renditions.ts'
import {deleteFile} from '../media/storedFiles.ts'
import {shortenBody} from '../notifications/notifyPeople.ts'
import type {World} from '../World.ts'
import {chatStatePath, findThread, isTopic, messagePath, readMembers} from './threads.ts'
import type {Message, Thread} from './threads.ts'

type Inboxes = Record<string, Record<string, InboxNotification>>

/** Finds the inbox items that quote the message. Older items have no message id, and are compared by text. */
function findInboxQuotes(
  database: Database,
  threadId: string,
  messageId: string,
  {content}: Message,
) {
  const inboxId = `thread_${threadId}`
  const isQuote = ({body, ...item}: InboxNotification) =>
    item.messageId ? item.messageId === messageId : !!content && body === shortenBody(content)
  return Object.entries(database.read<Inboxes>('inbox/notifications') ?? {})
    .filter(([, {[inboxId]: item}]) => item && isQuote(item))
    .map(([userId]) => `inbox/notifications/${userId}/${inboxId}`)
}

/**
 * Returns the changes that subtract a deleted message from the unread counts of members who haven't read it.
 * Topics have no stored count: devices count their messages.
 */
export function buildUnreadCountChanges(
  database: Database,
  threadId: string,
  thread: Thread,
  createdAt = 0,
) {
  if (isTopic(thread)) return {}
  const unread = Object.keys(readMembers(database, threadId, thread)).flatMap(userId => {
    const path = chatStatePath(threadId, thread, userId)
    const state = database.read<{lastReadTimestamp?: number; unreadCount?: number}>(path) ?? {}
    const {lastReadTimestamp = 0, unreadCount = 0} = state
    const isNew = unreadCount > 0 && createdAt > lastReadTimestamp
    return isNew ? [[`${path}/unreadCount`, unreadCount - 1]] : []
  })
  return Object.fromEntries(unread) as Record<string, number>
}

/**
 * Replaces a deleted message with a tombstone that has only its sender and time. Deletes its photos, link
 * preview and quotes in inboxes too. `otherChanges` are stored in the same write.
 */
export function replaceWithTombstone(
  world: World,
  {messageId, thread, threadId}: {messageId: string; thread: Thread; threadId: string},
  otherChanges: Record<string, unknown> = {},
) {
  const {database, files} = world
  const path = messagePath(threadId, thread)
  const message = database.read<Message>(`${path}/${messageId}`)
  if (!message || message.deleted) return
  const {createdAt, image = '', media = {}, ownerId} = message
  database.write({
    ...otherChanges,
    ...buildUnreadCountChanges(database, threadId, thread, createdAt),
    ...Object.fromEntries(
      findInboxQuotes(database, threadId, messageId, message).map(quote => [quote, null]),
    ),
    ...Object.fromEntries(Object.keys(media).map(id => [`chatPhotos/${threadId}/${id}`, null])),
    [`chatLinkPreviews/${threadId}/${messageId}`]: null,
    [`${path}/${messageId}`]: {createdAt, deleted: true, ownerId},
  })
  // Keeps pictures that another message of the conversation also shows.
  const remainingMessages = JSON.stringify(database.read(path) ?? {})
  const pictureUrls = [image, ...Object.values(media).map(({url = ''}) => url)]
  const unusedUrls = pictureUrls.filter(url => !remainingMessages.includes(url))
  for (const file of files.values()) {
    const isUnused = unusedUrls.some(url => url.includes(`token=${file.token}`))
    if (file.ownerId !== ownerId || !isUnused) continue
    for (const stored of filesOf(world, file)) deleteFile(world, stored)
  }
}

/**
 * Marks a poll as deleted, and removes its question, options and votes. `otherChanges` are stored in the same
 * write.
 */
export function deletePoll(
  database: Database,
  threadId: string,
  pollId: string,
  otherChanges: Record<string, unknown> = {},
) {
  const path = `polls/byChat/${threadId}/${pollId}`
  const {options: _options, question: _question, ...rest} = database.read<PollRecord>(path) ?? {}
  database.write({...otherChanges, [`pollVotes/${pollId}`]: null, [path]: {...rest, deleted: true}})
}

/** Migration: removes content of deleted messages and polls that earlier versions left behind. */
export function deleteRemainsOfMessages({database}: World) {
  const polls = database.read<Record<string, Record<string, PollRecord>>>('polls/byChat') ?? {}
  for (const [threadId, asked] of Object.entries(polls)) {
    for (const [pollId, {deleted, question}] of Object.entries(asked)) {
      if (deleted && question) deletePoll(database, threadId, pollId)
    }
  }
  const hasMessageWithBody = (threadId: string, body: string) => {
    const thread = findThread(database, threadId)
    const messages = thread && database.read<Record<string, Message>>(messagePath(threadId, thread))
    return Object.values(messages ?? {}).some(
      ({content}) => content && shortenBody(content) === body,
    )
  }
  const outdatedItems = Object.entries(database.read<Inboxes>('inbox/notifications') ?? {}).flatMap(
    ([userId, items]) =>
      Object.entries(items)
        .filter(([inboxId, {body = '', messageId, type}]) => {
          // Messages without text are quoted as "📷 2", which can't be compared.
          const isOldQuote = type === 'Chat_NewMessage' && !messageId && !body.startsWith('📷')
          return isOldQuote && !hasMessageWithBody(inboxId.replace('thread_', ''), body)
        })
        .map(([inboxId]) => [`inbox/notifications/${userId}/${inboxId}`, null]),
  )
  if (outdatedItems.length > 0) database.write(Object.fromEntries(outdatedItems))
}
