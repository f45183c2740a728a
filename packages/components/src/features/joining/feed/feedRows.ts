import type {GroupFeedItem, GroupFeedPage} from '@/model/groups/useGroupFeedQuery'

/** A day's header, told by a time of that day, or an item below it. */
export type FeedRow = {dayOf: number} | {item: GroupFeedItem}

const isSameDay = (one: number, other: number) =>
  new Date(one).toDateString() === new Date(other).toDateString()

/** The days run on from one page to the next. */
export const feedRows = (pages: readonly GroupFeedPage[]): FeedRow[] => {
  const rows: FeedRow[] = []
  let day: number | undefined
  for (const item of pages.flatMap(({items}) => items ?? [])) {
    if (day === undefined || !isSameDay(day, item.updatedAt)) {
      day = item.updatedAt
      rows.push({dayOf: day})
    }
    rows.push({item})
  }
  return rows
}

/** Told apart by the calendar, which has days of 23 and of 25 hours. */
export const nameOfDay = (time: number, now = new Date()) => {
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1)
  if (isSameDay(time, now.getTime())) return 'shared:today'
  return isSameDay(time, yesterday.getTime()) ? 'shared:yesterday' : undefined
}
