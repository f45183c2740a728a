import {SharedCommunityMemberUtils} from '../../../components/src/model/members/inactivity.ts'
import type {Database} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {isUnpaid} from './admission.ts'
import {setMembersVisible} from './groupMembers.ts'
import {changeMember, findMember} from './membership.ts'

/** Each update of a member's record is sent to all open apps, so visits are stored twice a day at most. */
const minUpdateInterval = 12 * HOUR

/** Hides inactive and unpaid members from the group's list, and shows them again once they return or pay. */
function updateVisibility(
  database: Database,
  groupId: string,
  userIds: readonly string[],
  now = Date.now(),
) {
  const visibility = userIds.flatMap(userId => {
    const member = findMember(database, groupId, userId)
    if (!member) return []
    const isActive = SharedCommunityMemberUtils.WasRecentlyActive(groupId, member, now)
    const isHidden = !isActive || isUnpaid(database, groupId, userId)
    return [[userId, !isHidden] as const]
  })
  setMembersVisible(database, groupId, Object.fromEntries(visibility))
}

export function recordVisit(database: Database, groupId: string, userId: string, now = Date.now()) {
  const member = findMember(database, groupId, userId)
  if (!member || now - (member.lastActiveTimestamp ?? 0) < minUpdateInterval) return
  changeMember(database, groupId, userId, {lastActiveTimestamp: now})
  if (member.hidden) updateVisibility(database, groupId, [userId], now)
}

export const onPresenceChanged: DatabaseTrigger = ({database}, paths) => {
  const payers = new Map<string, Set<string>>()
  for (const path of paths) {
    const [area, userId = '', groupId = '', screen] = path
    if (area === 'userImpressionsByCommunity' && findMember(database, groupId, userId)) {
      recordVisit(database, groupId, userId)
      // New devices open the group that was visited last.
      if (screen === 'Community') {
        database.write({[`userSettings/${userId}/communityLastActivity/${groupId}`]: Date.now()})
      }
    }
    const [, branch = '', list = '', paidGroupId = '', payerId = ''] = path
    // New members who have to pay first are listed after the payment.
    if (area === 'communityMembers' && list && !paidGroupId && isUnpaid(database, branch, list)) {
      setMembersVisible(database, branch, {[list]: false})
    }
    if (area === 'stripe' && branch === 'subscriptions' && list === 'membershipStatus') {
      payers.set(paidGroupId, (payers.get(paidGroupId) ?? new Set()).add(payerId))
    }
  }
  for (const [groupId, userIds] of payers) updateVisibility(database, groupId, [...userIds])
}

export function updateAllMembersVisibility({database}: World, now = Date.now()) {
  const groups = database.read<Record<string, object>>('communityMembers') ?? {}
  for (const [groupId, members] of Object.entries(groups)) {
    updateVisibility(database, groupId, Object.keys(members), now)
  }
}
