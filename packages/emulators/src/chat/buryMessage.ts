import type {Database} from '../database/Database.ts'
import {deleteFile} from '../media/storedFiles.ts'
import type {World} from '../World.ts'
import {chatStatePath, isTopic, messagePath, readMembers} from './threads.ts'
import type {Message, Thread} from './threads.ts'

type News = {body?: string}

/** The inboxes of those who were mentioned quote it. */
function findQuotes({database}: World, threadId: string, content: string | undefined) {
  const inboxes = database.read<Record<string, object>>('inbox/notifications') ?? {}
  return Object.keys(content ? inboxes : {})
    .map(userId => `inbox/notifications/${userId}/thread_${threadId}`)
    .filter(path => database.read<News>(path)?.body === content)
}

/** Nobody goes on being told of something new that is gone. Devices count a topic's messages themselves. */
export function takeFromCounts(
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

/** Who sent it and when is left, as on the devices that had it. What it said and showed is gone. */
export function buryMessage(
  world: World,
  {messageId, thread, threadId}: {messageId: string; thread: Thread; threadId: string},
  others: Record<string, unknown> = {},
) {
  const {database, files} = world
  const path = messagePath(threadId, thread)
  const message = database.read<Message>(`${path}/${messageId}`)
  if (!message || message.deleted) return
  const {content, createdAt, media = {}, ownerId} = message
  database.write({
    ...others,
    ...takeFromCounts(database, threadId, thread, createdAt),
    ...Object.fromEntries(findQuotes(world, threadId, content).map(quote => [quote, null])),
    ...Object.fromEntries(Object.keys(media).map(id => [`chatPhotos/${threadId}/${id}`, null])),
    [`chatLinkPreviews/${threadId}/${messageId}`]: null,
    [`${path}/${messageId}`]: {createdAt, deleted: true, ownerId},
  })
  const left = JSON.stringify(database.read(path) ?? {})
  const addresses = Object.values(media).flatMap(({url = ''}) => (left.includes(url) ? [] : url))
  for (const file of files.values()) {
    const isShown = addresses.some(url => url.includes(`token=${file.token}`))
    if (file.ownerId === ownerId && isShown) deleteFile(world, file)
  }
}
