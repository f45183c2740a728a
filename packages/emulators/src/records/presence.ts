import {InactiveThresholdOverrides} from '../../../components/src/config/settings.ts'
import type {Database} from '../database/Database.ts'
import {DAY, HOUR} from '../durations.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {isUnpaid} from './admission.ts'
import {showMembers} from './groupMembers.ts'
import {changeMember, findMember} from './membership.ts'
import type {MemberRecord} from './membership.ts'

/** Days that a member may stay away, unless the group has a time of its own. */
const usualThreshold = 30

/** Every open app hears of a member's record: that they were there is noted twice a day at most. */
const minUpdateInterval = 12 * HOUR

function isAway(groupId: string, member: MemberRecord, now: number) {
  const {joinTimestamp = 0, lastActiveTimestamp = 0} = member
  const days = Math.floor((now - Math.max(joinTimestamp, lastActiveTimestamp)) / DAY)
  return days > (InactiveThresholdOverrides[groupId] ?? usualThreshold)
}

/** Members who stay away or no longer pay leave the group's list, and come back to it by themselves. */
function settle(database: Database, groupId: string, userIds: readonly string[], now = Date.now()) {
  const shown = userIds.flatMap(userId => {
    const member = findMember(database, groupId, userId)
    if (!member) return []
    const isHidden = isAway(groupId, member, now) || isUnpaid(database, groupId, userId)
    return [[userId, !isHidden] as const]
  })
  showMembers(database, groupId, Object.fromEntries(shown))
}

export function recordVisit(database: Database, groupId: string, userId: string, now = Date.now()) {
  const member = findMember(database, groupId, userId)
  if (!member || now - (member.lastActiveTimestamp ?? 0) < minUpdateInterval) return
  changeMember(database, groupId, userId, {lastActiveTimestamp: now})
  if (member.hidden) settle(database, groupId, [userId], now)
}

export const onPresenceChanged: DatabaseTrigger = ({database}, paths) => {
  const payers = new Map<string, Set<string>>()
  for (const path of paths) {
    const [area, userId = '', groupId = '', screen] = path
    if (area === 'userImpressionsByCommunity' && findMember(database, groupId, userId)) {
      recordVisit(database, groupId, userId)
      // Whoever opens a group counts it there: a new phone begins with the last one.
      if (screen === 'Community') {
        database.write({[`userSettings/${userId}/communityLastActivity/${groupId}`]: Date.now()})
      }
    }
    const [, branch = '', list = '', paidGroupId = '', payerId = ''] = path
    // Whoever was let in and has to pay first joins the others once they have.
    if (area === 'communityMembers' && list && !paidGroupId && isUnpaid(database, branch, list)) {
      showMembers(database, branch, {[list]: false})
    }
    if (area === 'stripe' && branch === 'subscriptions' && list === 'membershipStatus') {
      payers.set(paidGroupId, (payers.get(paidGroupId) ?? new Set()).add(payerId))
    }
  }
  for (const [groupId, userIds] of payers) settle(database, groupId, [...userIds])
}

export function settleMembers({database}: World, now = Date.now()) {
  const groups = database.read<Record<string, object>>('communityMembers') ?? {}
  for (const [groupId, members] of Object.entries(groups)) {
    settle(database, groupId, Object.keys(members), now)
  }
}
