import type {MessageRecord, PollRecord, ThreadUpdate} from '@/model/chat/chatRecords'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_SUPPORT, ThreadTypeUtils} from '@/model/chat/threadTypes'

type MessageItem = MessageRecord & {type: 'message'}
type UpdateItem = ThreadUpdate & {type: 'update'}
type PollItem = PollRecord & {type: 'poll'}

/** One line of a conversation. */
export type ThreadListItem = MessageItem | PollItem | UpdateItem

export type ThreadRecords = {
  messages?: Readonly<Record<string, MessageRecord>>
  polls?: Readonly<Record<string, PollRecord>>
  updates?: Readonly<Record<string, ThreadUpdate>>
}

export const getItemTimestamp = (item: ThreadListItem) =>
  (item.type === 'update' ? item.updateTimestamp : item.createdAt) || 0

export const keyExtractor = (item: ThreadListItem) =>
  (item.type === 'poll' ? item.id : item.key) || `${getItemTimestamp(item)}`

/** One item a record: a row is drawn again only when its own record has changed. */
const itemOfRecord = new WeakMap<object, ThreadListItem>()

const toItem = <Item extends ThreadListItem>(type: Item['type'], record: Omit<Item, 'type'>) => {
  const known = itemOfRecord.get(record)
  if (known) return known
  const item = {...record, type} as Item
  itemOfRecord.set(record, item)
  return item
}

const isUpdateShown = (threadType: string, {updateType}: ThreadUpdate) => {
  if (threadType === THREAD_TYPE_DIRECT || threadType === THREAD_TYPE_SUPPORT) return false
  // Whole groups come and go: only private chats tell who has joined.
  return updateType !== 'member_added' || !ThreadTypeUtils.IsCommunityBased(threadType)
}

/** Of the same time, a message counts as the oldest and a poll as the newest. */
const collectItems = ({messages, polls, updates}: ThreadRecords, threadType: string) => {
  const items: ThreadListItem[] = []
  for (const message of Object.values(messages ?? {})) {
    items.push(toItem<MessageItem>('message', message))
  }
  for (const update of Object.values(updates ?? {})) {
    if (isUpdateShown(threadType, update)) items.push(toItem<UpdateItem>('update', update))
  }
  for (const poll of Object.values(polls ?? {})) items.push(toItem<PollItem>('poll', poll))
  return items
}

/** Few changes are put in their places: sorting thousands anew would be felt with each message. */
const fewChanges = 20

const insert = (
  sorted: ThreadListItem[],
  item: ThreadListItem,
  ranks: ReadonlyMap<ThreadListItem, number>,
) => {
  const time = getItemTimestamp(item)
  const rank = ranks.get(item) ?? 0
  const isOlder = (other: ThreadListItem) => {
    const difference = getItemTimestamp(other) - time
    // One that has changed stays where it was among those of the same time.
    return difference < 0 || (difference === 0 && (ranks.get(other) ?? 0) < rank)
  }
  // Most are new, and belong to the start.
  const place = sorted.findIndex(isOlder)
  sorted.splice(place < 0 ? sorted.length : place, 0, item)
}

/** All lines of a conversation, newest first. `former` is the last answer for the same one. */
export const mergeThreadItems = (
  records: ThreadRecords,
  threadType: string,
  former: readonly ThreadListItem[] = [],
): readonly ThreadListItem[] => {
  const items = collectItems(records, threadType)
  const known = new Set(former)
  const added = items.filter(item => !known.has(item))
  if (added.length === 0 && items.length === former.length) return former
  if (former.length === 0 || added.length > fewChanges) {
    return items.sort((one, other) => getItemTimestamp(one) - getItemTimestamp(other)).reverse()
  }
  const ranks = new Map(items.map((item, index) => [item, index]))
  const sorted = former.filter(item => ranks.has(item))
  for (const item of added) insert(sorted, item, ranks)
  return sorted
}

/**
 * Polls and news come all at once, messages page by page: what is older than the oldest message waits
 * for those that stand between them. Fewer lines than a page holds are all that there are.
 */
export const withoutGap = (items: readonly ThreadListItem[], pageSize: number) => {
  const oldestMessage = items.findLastIndex(({type}) => type === 'message')
  return oldestMessage + 1 < pageSize ? items : items.slice(0, oldestMessage + 1)
}
