import type {ThreadMember} from '@/model/chat/chatRecords'
import {addDays, startOfDay} from '@/model/time/dates'
import {sortByCharacters} from '@/translations/nameOrder'

type Members = Readonly<Record<string, ThreadMember>>

type Viewer = {
  /** When the user last opened the list. */
  lastViewedAt: number
  now?: number
  userId: string
}

/**
 * Separates new members: those who joined in the last seven days, after the user, and since the user's last
 * visit.
 */
export const divideMembers = (
  members: Members,
  names: Readonly<Record<string, string>>,
  {lastViewedAt, now = Date.now(), userId}: Viewer,
) => {
  const ownTime = members[userId]?.joinTimestamp ?? 0
  const weekAgo = startOfDay(addDays(now, -7))
  const newSince = ownTime === 0 ? Infinity : Math.max(weekAgo, ownTime, lastViewedAt)
  const isNew = (id: string) => (members[id]?.joinTimestamp ?? 0) > newSince
  const userIds = sortByCharacters(Object.keys(members), id => names[id])
  const unnamedLast = [...userIds.filter(id => names[id]), ...userIds.filter(id => !names[id])]
  return {newIds: unnamedLast.filter(isNew), otherIds: unnamedLast.filter(id => !isNew(id))}
}
