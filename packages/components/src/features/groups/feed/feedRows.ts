import type {GroupFeedItem, GroupFeedPage} from '@/model/groups/useGroupFeedQuery'
import {daysBetween, isSameDay} from '@/model/time/dates'

/** A day header (`dayOf` is any timestamp of that day) or a feed item. */
export type FeedRow = {dayOf: number} | {item: GroupFeedItem}

/** Adds a header above the items of each day. A day can span several pages. */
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

const namesOfDays = {0: 'shared:today', 1: 'shared:yesterday'} as const

export const nameOfDay = (time: number, now: number) => {
  const daysAgo = daysBetween(time, now)
  return daysAgo === 0 || daysAgo === 1 ? namesOfDays[daysAgo] : undefined
}
