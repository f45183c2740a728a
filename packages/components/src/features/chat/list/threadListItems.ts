import type {MessageRecord, PollRecord, ThreadUpdate} from '@/model/chat/chatRecords'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_SUPPORT, ThreadTypeUtils} from '@/model/chat/threadTypes'

type MessageItem = MessageRecord & {type: 'message'}
type UpdateItem = ThreadUpdate & {type: 'update'}
type PollItem = PollRecord & {type: 'poll'}

/** An item of a conversation. */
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

/** Caches the item of each record, so that a row rerenders only when its record changes. */
const itemByRecord = new WeakMap<object, ThreadListItem>()

const toItem = <Item extends ThreadListItem>(type: Item['type'], record: Omit<Item, 'type'>) => {
  const cachedItem = itemByRecord.get(record)
  if (cachedItem) return cachedItem
  const item = {...record, type} as Item
  itemByRecord.set(record, item)
  return item
}

const isUpdateShown = (threadType: string, {updateType}: ThreadUpdate) => {
  if (threadType === THREAD_TYPE_DIRECT || threadType === THREAD_TYPE_SUPPORT) return false
  // Many members join a group's conversations, so only private chats show it.
  return updateType !== 'member_added' || !ThreadTypeUtils.IsCommunityBased(threadType)
}

type Sources = {messages: MessageRecord[]; polls: PollRecord[]; updates: ThreadUpdate[]}

/** The records of each merged list, to find what has changed since. */
const sourcesByItems = new WeakMap<readonly ThreadListItem[], Sources>()

/** At the same timestamp, polls count as the newest and messages as the oldest. */
const toItems = ({messages, polls, updates}: Sources, threadType: string): ThreadListItem[] => [
  ...messages.map(message => toItem<MessageItem>('message', message)),
  ...updates
    .filter(update => isUpdateShown(threadType, update))
    .map(update => toItem<UpdateItem>('update', update)),
  ...polls.map(poll => toItem<PollItem>('poll', poll)),
]

/** Finds the changed range. Records keep their order, so all changes lie between an equal start and end. */
const findDifference = <Item>(before: readonly Item[], current: readonly Item[]) => {
  const shorter = Math.min(before.length, current.length)
  let start = 0
  while (start < shorter && before[start] === current[start]) start += 1
  let end = 0
  while (end < shorter - start && before.at(-1 - end) === current.at(-1 - end)) end += 1
  return {
    added: current.slice(start, current.length - end),
    removed: before.slice(start, before.length - end),
  }
}

/**
 * Up to this many changes are inserted one by one. Sorting thousands of items for each new message is slow.
 */
const maxInsertions = 20

const insert = (
  sorted: ThreadListItem[],
  item: ThreadListItem,
  rankOf: (item: ThreadListItem) => number,
) => {
  const time = getItemTimestamp(item)
  const isOlder = (other: ThreadListItem) => {
    const difference = getItemTimestamp(other) - time
    // A changed item keeps its position among those with the same timestamp.
    return difference < 0 || (difference === 0 && rankOf(other) < rankOf(item))
  }
  // Starts with the newest item, since most inserted items are new.
  const index = sorted.findIndex(isOlder)
  sorted.splice(index < 0 ? sorted.length : index, 0, item)
}

const sortItems = (items: ThreadListItem[]) =>
  items.sort((one, other) => getItemTimestamp(one) - getItemTimestamp(other)).reverse()

/** Applies the changes to the previous list. Returns undefined if there are too many. */
const updateItems = (
  previousItems: readonly ThreadListItem[],
  before: Sources,
  current: Sources,
  threadType: string,
) => {
  const changes = {
    messages: findDifference(before.messages, current.messages),
    polls: findDifference(before.polls, current.polls),
    updates: findDifference(before.updates, current.updates),
  }
  const parts = Object.values(changes)
  if (parts.some(({added, removed}) => added.length + removed.length > maxInsertions))
    return undefined
  if (parts.every(({added, removed}) => added.length + removed.length === 0)) return previousItems

  const pick = (part: 'added' | 'removed') =>
    toItems(
      {
        messages: changes.messages[part],
        polls: changes.polls[part],
        updates: changes.updates[part],
      },
      threadType,
    )
  const sorted = [...previousItems]
  for (const item of pick('removed')) sorted.splice(sorted.indexOf(item), 1)
  // Computed only if needed: equal timestamps are rare.
  let ranks: Map<ThreadListItem, number> | undefined
  const rankOf = (item: ThreadListItem) => {
    ranks ??= new Map(toItems(current, threadType).map((each, index) => [each, index]))
    return ranks.get(item) ?? 0
  }
  for (const item of pick('added')) insert(sorted, item, rankOf)
  return sorted
}

/**
 * Merges the records of a conversation, newest first. `previousItems` is the last result for the same one.
 */
export const mergeThreadItems = (
  {messages, polls, updates}: ThreadRecords,
  threadType: string,
  previousItems: readonly ThreadListItem[] = [],
): readonly ThreadListItem[] => {
  const current = {
    messages: Object.values(messages ?? {}),
    polls: Object.values(polls ?? {}),
    updates: Object.values(updates ?? {}),
  }
  const before = sourcesByItems.get(previousItems)
  const changed = before && updateItems(previousItems, before, current, threadType)
  const items = changed ?? sortItems(toItems(current, threadType))
  sourcesByItems.set(items, current)
  return items
}

/**
 * Hides polls and updates that are older than the oldest loaded message, because messages load page by page
 * and some between them may be missing. With less than a page, all messages are loaded.
 */
export const withoutGap = (items: readonly ThreadListItem[], pageSize: number) => {
  const oldestMessage = items.findLastIndex(({type}) => type === 'message')
  return oldestMessage + 1 < pageSize ? items : items.slice(0, oldestMessage + 1)
}
