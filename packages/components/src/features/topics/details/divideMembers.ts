import type {ThreadMember} from '../../../model/chat/chatRecords'
import {addDays, startOfDay} from '../../../model/time/dates'

type Members = Readonly<Record<string, ThreadMember>>

/** By name, in any letters; those without one come last. */
const sortByName = (userIds: string[], names: Readonly<Record<string, string>>) => {
  const keyOf = (userId: string) => (names[userId] ?? '').toLocaleLowerCase()
  return userIds.toSorted((one, other) => {
    const [key, otherKey] = [keyOf(one), keyOf(other)]
    if (key === otherKey) return 0
    if (!key || !otherKey) return key ? -1 : 1
    return key < otherKey ? -1 : 1
  })
}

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
  const userIds = Object.keys(members)
  return {
    newIds: sortByName(userIds.filter(isNew), names),
    otherIds: sortByName(
      userIds.filter(id => !isNew(id)),
      names,
    ),
  }
}
