import type {ThreadMember} from '@/model/chat/chatRecords'
import {addDays, startOfDay} from '@/model/time/dates'
import {sortByCharacters} from '@/translations/nameOrder'

type Members = Readonly<Record<string, ThreadMember>>

type Viewer = {
  /** When they looked at the list before. */
  lastViewedAt: number
  now?: number
  userId: string
}

/** Sets apart who has come in the last days, after the viewer and since their last look. */
export const divideMembers = (
  members: Members,
  names: Readonly<Record<string, string>>,
  {lastViewedAt, now = Date.now(), userId}: Viewer,
) => {
  const ownTime = members[userId]?.joinTimestamp ?? 0
  const lastDays = startOfDay(addDays(now, -7))
  const newSince = ownTime === 0 ? Infinity : Math.max(lastDays, ownTime, lastViewedAt)
  const isNew = (id: string) => (members[id]?.joinTimestamp ?? 0) > newSince
  const userIds = sortByCharacters(Object.keys(members), id => names[id])
  const unnamedLast = [...userIds.filter(id => names[id]), ...userIds.filter(id => !names[id])]
  return {newIds: unnamedLast.filter(isNew), otherIds: unnamedLast.filter(id => !isNew(id))}
}
