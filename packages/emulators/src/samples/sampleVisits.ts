import {WEEK} from '../durations.ts'
import type {MemberRecord} from '../records/membership.ts'
import {recordVisit} from '../records/presence.ts'
import type {World} from '../World.ts'

/** Records a weekly visit for sample users, so that they don't become inactive members. */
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
