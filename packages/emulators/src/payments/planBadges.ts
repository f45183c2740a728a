import {isDeepStrictEqual} from 'node:util'
import type {Database} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'
import {changeMember, findMember} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {starPath} from '../samples/pictures/sampleImages.ts'
import {isLive, readPlan, readSubscription} from './memberships.ts'
import {readPaymentSettings} from './paymentRecords.ts'

/**
 * Updates the badges of a group's plans. A badge has the plan's name and description, and the group's icon.
 */
function updatePlanBadges({database, storageOrigin}: World, groupId: string) {
  const iconUrl = readGroup(database, groupId)?.iconUrl || storageOrigin + starPath
  const {membershipPlans = {}} = readPaymentSettings(database, groupId)
  const changes: Record<string, unknown> = {}
  for (const [planId, {badgeId = planId, description = '', name = ''}] of Object.entries(
    membershipPlans,
  )) {
    const badge = {color: '#7237ff', description, iconUrl, name, type: 'MembershipTier'}
    const path = `communityBadges/${groupId}/${badgeId}`
    if (!isDeepStrictEqual({...database.read<object>(path)}, badge)) changes[path] = badge
    const plan = `stripe/subscriptions/groupSettings/${groupId}/membershipPlans/${planId}`
    if (!membershipPlans[planId]?.badgeId) changes[`${plan}/badgeId`] = badgeId
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** Gives a member the badge of their current plan, and removes those of other plans. */
function updateMemberBadge(database: Database, groupId: string, userId: string) {
  const member = findMember(database, groupId, userId)
  if (!member) return
  const held = readSubscription(database, groupId, userId)
  const heldId = isLive(held) ? readPlan(database, groupId, held.priceId)?.badgeId : undefined
  const {membershipPlans = {}} = readPaymentSettings(database, groupId)
  const badgeIds = new Set(Object.values(membershipPlans).flatMap(({badgeId}) => badgeId ?? []))
  const changed = [...badgeIds].filter(id => Boolean(member.badges?.[id]) !== (id === heldId))
  if (changed.length === 0) return
  const since = {createdAt: held?.currentPeriodStartTimestamp}
  const fields = changed.map(id => [`badges/${id}`, id === heldId ? since : null])
  changeMember(database, groupId, userId, Object.fromEntries(fields))
}

export const onPlanBadgesChanged: DatabaseTrigger = (world, paths) => {
  const groupIds = new Set<string>()
  for (const [area, first = '', second = '', groupId = '', userId = ''] of paths) {
    if (area === 'communityProfiles' && (!second || second === 'iconUrl')) groupIds.add(first)
    if (area === 'communityMembers' && second && !groupId)
      updateMemberBadge(world.database, first, second)
    if (area !== 'stripe' || first !== 'subscriptions') continue
    if (second === 'groupSettings') groupIds.add(groupId)
    if (second === 'byGroup' && userId) updateMemberBadge(world.database, groupId, userId)
  }
  for (const groupId of groupIds) updatePlanBadges(world, groupId)
}
