import {MINUTE} from '@/model/time/durations'
import {getItemTimestamp, type ThreadListItem} from './threadListItems'

/** An item of a conversation, with what it shows depending on its neighbors. */
export type ThreadRow = {
  /** The oldest unread item. If it is a message, it shows the "New messages" divider above. */
  isFirstUnread: boolean
  item: ThreadListItem
  showSender: boolean
  showTimestamp: boolean
}

const timestampInterval = 15 * MINUTE

const collapsedUpdateTypes = new Set<unknown>([
  'event_updated',
  'hero_image_updated',
  'notes_updated',
  'title_updated',
])

const ownerOf = (item?: ThreadListItem) => (item?.type === 'message' ? item.ownerId : undefined)

/** Of several consecutive updates of the same type, such as name changes, only the oldest is shown. */
const isRepeated = (item: ThreadListItem, older?: ThreadListItem) =>
  item.type === 'update' &&
  older?.type === 'update' &&
  collapsedUpdateTypes.has(item.updateType) &&
  item.updateType === older.updateType

const findFirstUnread = (items: readonly ThreadListItem[], userId: string, lastRead: number) => {
  let first: ThreadListItem | undefined
  for (const [index, item] of items.entries()) {
    if (getItemTimestamp(item) <= lastRead) break
    const isOwn = item.type === 'message' && item.ownerId === userId
    // Repeated updates may be hidden.
    if (!isOwn && !isRepeated(item, items[index + 1])) first = item
  }
  return first
}

/**
 * Returns the rows for `items`, both newest first. Unchanged rows are reused from `previousRows`. A time or
 * author that is already visible stays, because removing it when older items load would shift the list.
 */
export const buildRows = (
  items: readonly ThreadListItem[],
  {lastRead, userId}: {lastRead: number; userId: string},
  previousRows: readonly ThreadRow[] = [],
): readonly ThreadRow[] => {
  const previousByItem = new Map(previousRows.map(row => [row.item, row]))
  const firstUnread = findFirstUnread(items, userId, lastRead)
  const rows: ThreadRow[] = []
  for (const [index, item] of items.entries()) {
    const older = items[index + 1]
    const previousRow = previousByItem.get(item)
    const showTimestamp =
      previousRow?.showTimestamp ||
      !older ||
      getItemTimestamp(item) - getItemTimestamp(older) >= timestampInterval
    if (!showTimestamp && isRepeated(item, older)) continue
    const showSender =
      previousRow?.showSender || (item.type === 'message' && ownerOf(older) !== item.ownerId)
    const isFirstUnread = item === firstUnread
    const isSame =
      previousRow?.isFirstUnread === isFirstUnread &&
      previousRow.showSender === showSender &&
      previousRow.showTimestamp === showTimestamp
    rows.push(isSame ? previousRow : {isFirstUnread, item, showSender, showTimestamp})
  }
  return rows
}
