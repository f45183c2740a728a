import {MINUTE} from '@/model/time/durations'
import {getItemTimestamp, type ThreadListItem} from './threadListItems'

/** What is drawn for one line, and what it says beyond its record. */
export type ThreadRow = {
  /** Stands beneath the line that tells what is new. */
  isFirstUnread: boolean
  item: ThreadListItem
  showSender: boolean
  showTimestamp: boolean
}

const pause = 15 * MINUTE

const told = new Set<unknown>([
  'event_updated',
  'hero_image_updated',
  'notes_updated',
  'title_updated',
])

const ownerOf = (item?: ThreadListItem) => (item?.type === 'message' ? item.ownerId : undefined)

/** Somebody who changes a name three times is told of once. */
const isRepeated = (item: ThreadListItem, older?: ThreadListItem) =>
  item.type === 'update' &&
  older?.type === 'update' &&
  told.has(item.updateType) &&
  item.updateType === older.updateType

const findFirstUnread = (items: readonly ThreadListItem[], userId: string, lastRead: number) => {
  let first: ThreadListItem | undefined
  for (const item of items) {
    if (getItemTimestamp(item) <= lastRead) break
    if (item.type === 'message' && item.ownerId !== userId) first = item
  }
  return first
}

/**
 * `items` and the answer are newest first. Rows that stay the same are taken from `former`. A time or
 * sender that is shown stays, also when older rows have come: what is being read would move.
 */
export const buildRows = (
  items: readonly ThreadListItem[],
  {lastRead, userId}: {lastRead: number; userId: string},
  former: readonly ThreadRow[] = [],
): readonly ThreadRow[] => {
  const formerRows = new Map(former.map(row => [row.item, row]))
  const firstUnread = findFirstUnread(items, userId, lastRead)
  const rows: ThreadRow[] = []
  for (const [index, item] of items.entries()) {
    const older = items[index + 1]
    const known = formerRows.get(item)
    const showTimestamp =
      known?.showTimestamp || !older || getItemTimestamp(item) - getItemTimestamp(older) >= pause
    if (!showTimestamp && isRepeated(item, older)) continue
    const showSender =
      known?.showSender || (item.type === 'message' && ownerOf(older) !== item.ownerId)
    const isFirstUnread = item === firstUnread
    const isSame =
      known?.isFirstUnread === isFirstUnread &&
      known.showSender === showSender &&
      known.showTimestamp === showTimestamp
    rows.push(isSame ? known : {isFirstUnread, item, showSender, showTimestamp})
  }
  return rows
}
