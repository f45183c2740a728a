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

type Sources = {messages: MessageRecord[]; polls: PollRecord[]; updates: ThreadUpdate[]}

/** What each answer was made of: of thousands of records, the next one reads what has changed. */
const sourcesOf = new WeakMap<readonly ThreadListItem[], Sources>()

/** Of the same time, a message counts as the oldest and a poll as the newest. */
const toItems = ({messages, polls, updates}: Sources, threadType: string): ThreadListItem[] => [
  ...messages.map(message => toItem<MessageItem>('message', message)),
  ...updates
    .filter(update => isUpdateShown(threadType, update))
    .map(update => toItem<UpdateItem>('update', update)),
  ...polls.map(poll => toItem<PollItem>('poll', poll)),
]

/** Records keep their order, so whatever has changed lies between two parts that have not. */
const findChange = <Item>(before: readonly Item[], now: readonly Item[]) => {
  const shorter = Math.min(before.length, now.length)
  let start = 0
  while (start < shorter && before[start] === now[start]) start += 1
  let end = 0
  while (end < shorter - start && before.at(-1 - end) === now.at(-1 - end)) end += 1
  return {added: now.slice(start, now.length - end), gone: before.slice(start, before.length - end)}
}

/** Few changes are put in their places: sorting thousands anew would be felt with each message. */
const fewChanges = 20

const insert = (
  sorted: ThreadListItem[],
  item: ThreadListItem,
  rankOf: (item: ThreadListItem) => number,
) => {
  const time = getItemTimestamp(item)
  const isOlder = (other: ThreadListItem) => {
    const difference = getItemTimestamp(other) - time
    // One that has changed stays where it was among those of the same time.
    return difference < 0 || (difference === 0 && rankOf(other) < rankOf(item))
  }
  // Most are new, and belong to the start.
  const place = sorted.findIndex(isOlder)
  sorted.splice(place < 0 ? sorted.length : place, 0, item)
}

const sortItems = (items: ThreadListItem[]) =>
  items.sort((one, other) => getItemTimestamp(one) - getItemTimestamp(other)).reverse()

/** The former lines with what has changed since; undefined when that is much. */
const changeItems = (
  former: readonly ThreadListItem[],
  before: Sources,
  now: Sources,
  threadType: string,
) => {
  const changes = {
    messages: findChange(before.messages, now.messages),
    polls: findChange(before.polls, now.polls),
    updates: findChange(before.updates, now.updates),
  }
  const parts = Object.values(changes)
  if (parts.some(({added, gone}) => added.length + gone.length > fewChanges)) return undefined
  if (parts.every(({added, gone}) => added.length + gone.length === 0)) return former

  const pick = (part: 'added' | 'gone') =>
    toItems(
      {
        messages: changes.messages[part],
        polls: changes.polls[part],
        updates: changes.updates[part],
      },
      threadType,
    )
  const sorted = [...former]
  for (const item of pick('gone')) sorted.splice(sorted.indexOf(item), 1)
  // Hardly ever are two of the same time.
  let ranks: Map<ThreadListItem, number> | undefined
  const rankOf = (item: ThreadListItem) => {
    ranks ??= new Map(toItems(now, threadType).map((each, index) => [each, index]))
    return ranks.get(item) ?? 0
  }
  for (const item of pick('added')) insert(sorted, item, rankOf)
  return sorted
}

/** All lines of a conversation, newest first. `former` is the last answer for the same one. */
export const mergeThreadItems = (
  {messages, polls, updates}: ThreadRecords,
  threadType: string,
  former: readonly ThreadListItem[] = [],
): readonly ThreadListItem[] => {
  const now = {
    messages: Object.values(messages ?? {}),
    polls: Object.values(polls ?? {}),
    updates: Object.values(updates ?? {}),
  }
  const before = sourcesOf.get(former)
  const changed = before && changeItems(former, before, now, threadType)
  const items = changed ?? sortItems(toItems(now, threadType))
  sourcesOf.set(items, now)
  return items
}

/**
 * Polls and news come all at once, messages page by page: what is older than the oldest message waits
 * for those that stand between them. Fewer lines than a page holds are all that there are.
 */
export const withoutGap = (items: readonly ThreadListItem[], pageSize: number) => {
  const oldestMessage = items.findLastIndex(({type}) => type === 'message')
  return oldestMessage + 1 < pageSize ? items : items.slice(0, oldestMessage + 1)
}
