import {WEEK} from '../durations.ts'
import type {MemberRecord} from '../records/membership.ts'
import {recordVisit} from '../records/presence.ts'
import type {World} from '../World.ts'

/** The sample people have no phones: they look into their groups all the same, once a week. */
export function simulateVisits({database}: World, now = Date.now()) {
  const groups =
    database.read<Record<string, Record<string, MemberRecord>>>('communityActiveMembers') ?? {}
  for (const [groupId, members] of Object.entries(groups)) {
    for (const [userId, {lastActiveTimestamp = 0}] of Object.entries(members)) {
      const isDue = userId.startsWith('sample-') && now - lastActiveTimestamp > WEEK
      if (isDue) recordVisit(database, groupId, userId, now)
    }
  }
}
