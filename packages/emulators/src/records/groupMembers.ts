import {findSuccessor} from '../../../components/src/model/groups/leaving/findSuccessor.ts'
import {buildLastLeaderTopics} from '../chat/lastLeaderTopics.ts'
import type {Database} from '../database/Database.ts'
import {buildPendingEventsTimestamp} from '../events/saveEvent.ts'
import {newKey} from '../ids.ts'
import {revokeLogins} from '../payments/provider/connect.ts'
import {invitedPlanPath} from '../payments/paymentRecords.ts'
import type {MembershipStatus} from '../payments/paymentRecords.ts'
import {readGroup} from './groups.ts'
import {hiddenPath} from './groupTriggers.ts'
import {changeMember, findMember, buildRemovalRecord, listLeaders, readRoles} from './membership.ts'
import type {MemberRecord} from './membership.ts'
import {memberFields, readSettings} from './people.ts'

const buildMemberCountChange = (groupId: string, change: number) => ({
  [`communityProfiles/${groupId}/metrics/countActiveMembers`]: {'.sv': {increment: change}},
})

/** Leaders and group reps are shown on the group's page. */
const updateGroupPageContact = (database: Database, groupId: string, userId: string) => {
  const member = findMember(database, groupId, userId)
  const isShown = member?.isLead || member?.ambassadorStatus === 'active'
  database.write({
    [`communityProfiles/${groupId}/ambassadorUserIds/${userId}`]: isShown || null,
  })
}

/**
 * Without these changes, a former leader who is still linking a payout account would receive the group's
 * money.
 */
const buildPayoutLinkRemoval = (database: Database, groupId: string) => ({
  ...revokeLogins(database, database.read<string>(`stripe/communityToAccountMap/${groupId}`) ?? ''),
  [`stripe/oauth/${groupId}`]: null,
})

const messageAuthorPath = (groupId: string) =>
  `stripe/subscriptions/groupSettings/${groupId}/leaderMessage/authorId`

export function setLeader(database: Database, groupId: string, userId: string, isLead = true) {
  const adminRole = readRoles(database, groupId).find(({roleType}) => roleType === 'admin')
  const value = isLead || null
  const author = messageAuthorPath(groupId)
  changeMember(database, groupId, userId, {isLead: value})
  database.write({
    [`communityProfiles/${groupId}/leadUserIds/${userId}`]: value,
    // Leaders see drafts and invitations that other members don't.
    ...buildPendingEventsTimestamp(database, `communityProfiles/${groupId}`),
    ...(adminRole && {[`communityRoleMembers/${groupId}/${adminRole.id}/${userId}`]: value}),
    ...(!isLead && buildPayoutLinkRemoval(database, groupId)),
    ...(!isLead && database.read(author) === userId && {[author]: null}),
  })
  updateGroupPageContact(database, groupId, userId)
  // The message that asks for memberships appears under the owner's name if it has no author.
  const owner = `communities/${groupId}/ownerId`
  const leaderIds = listLeaders(database, groupId)
  if (leaderIds[0] && !leaderIds.includes(database.read<string>(owner) ?? ''))
    database.write({[owner]: leaderIds[0]})
}

export function setRepStatus(
  database: Database,
  groupId: string,
  userId: string,
  ambassadorStatus: 'active' | 'pending' | null,
) {
  changeMember(database, groupId, userId, {ambassadorStatus})
  updateGroupPageContact(database, groupId, userId)
}

type Deletion = {memberId?: string; timestamp: number; type: string}

/**
 * Moves members between the active list and the hidden one, which only leaders can read. Uses a single
 * write for all members, because each write updates the group's member count.
 */
export function setMembersVisible(
  database: Database,
  groupId: string,
  shown: Readonly<Record<string, boolean>>,
) {
  const now = Date.now()
  const changes: Record<string, unknown> = {}
  const deletions = `deletions/communityScoped/${groupId}`
  const returned = new Set<string>()
  let added = 0
  for (const [userId, isShown] of Object.entries(shown)) {
    const member = findMember(database, groupId, userId)
    if (!member || Boolean(member.hidden) !== isShown) continue
    const changed: MemberRecord = {...member, hidden: isShown ? undefined : true, updatedAt: now}
    // Removes the member from other devices' caches. The record is the same as for a member who left, so
    // that nobody can tell who hasn't paid.
    const deletion: Deletion = {memberId: userId, timestamp: now, type: 'MEMBER'}
    added += isShown ? 1 : -1
    changes[`communityActiveMembers/${groupId}/${userId}`] = isShown ? changed : null
    changes[`communityHiddenMembers/${groupId}/${userId}`] = isShown ? null : changed
    changes[`communityMembers/${groupId}/${userId}`] = changed
    if (isShown) returned.add(userId)
    else changes[`${deletions}/${newKey()}`] = deletion
  }
  if (returned.size > 0) {
    const existingDeletions = database.read<Record<string, Deletion>>(deletions) ?? {}
    for (const [id, {memberId = ''}] of Object.entries(existingDeletions)) {
      if (returned.has(memberId)) changes[`${deletions}/${id}`] = null
    }
  }
  if (Object.keys(changes).length > 0) {
    database.write({...buildMemberCountChange(groupId, added), ...changes})
  }
}

/** A person who was invited by e-mail. `userId` is set once they open the link. */
export type Invitee = {email?: string; userId?: string}

/** Members don't need pending invitations to their group any more. */
function deleteUsedInvites(database: Database, groupId: string, userId: string) {
  const {personalInviteIds = {}} = readSettings(database, userId)
  const personalInvites = Object.keys(personalInviteIds)
    .filter(inviteId => database.read(`invites/personal/${inviteId}/communityId`) === groupId)
    .map(inviteId => `userSettings/${userId}/personalInviteIds/${inviteId}`)
  const list = `invites/communityInvitees/${groupId}`
  const emailInvites = Object.entries(database.read<Record<string, Invitee>>(list) ?? {})
    .filter(([, invitee]) => invitee.userId === userId)
    .map(([inviteId]) => `${list}/${inviteId}`)
  const paths = [...personalInvites, ...emailInvites]
  if (paths.length > 0) database.write(Object.fromEntries(paths.map(path => [path, null])))
}

/** Returns the user's number as a member, counting from the first one. Numbers aren't reused. */
function assignMemberNumber(database: Database, groupId: string) {
  const path = `communityMemberCounts/${groupId}`
  const activeCountPath = `communityProfiles/${groupId}/metrics/countActiveMembers`
  const order = (database.read<number>(path) ?? database.read<number>(activeCountPath) ?? 0) + 1
  return {changes: {[path]: order}, order}
}

/** Adds a member, with all related changes in one write. Does nothing if the user is a member already. */
export function joinGroup(
  database: Database,
  groupId: string,
  userId: string,
  {
    changes = {},
    skipsOnboarding = false,
    joinedAt = Date.now(),
  }: {
    /** written in the same step, even if the user is a member already */
    changes?: Record<string, unknown>
    skipsOnboarding?: boolean
    joinedAt?: number
  } = {},
): MemberRecord {
  deleteUsedInvites(database, groupId, userId)
  const existing = findMember(database, groupId, userId)
  if (existing) {
    database.write(changes)
    return existing
  }
  const formerMember = database.read<MemberRecord>(`communityAlumni/${groupId}/${userId}`)
  const memberNumber = assignMemberNumber(database, groupId)
  const member: MemberRecord = {
    ...memberFields(readSettings(database, userId)),
    joinTimestamp: joinedAt,
    memberOrder: formerMember?.memberOrder ?? memberNumber.order,
    timestampFirstJoined: formerMember?.timestampFirstJoined ?? joinedAt,
    updatedAt: joinedAt,
  }
  const settings = `userSettings/${userId}`
  database.write({
    ...changes,
    ...(formerMember?.memberOrder === undefined && memberNumber.changes),
    ...buildMemberCountChange(groupId, 1),
    [`${settings}/communities/${groupId}`]: true,
    [`${settings}/communityLastActivity/${groupId}`]: joinedAt,
    [`${settings}/groupSettings/${groupId}/onboardingRequired`]: skipsOnboarding ? null : true,
    [`${settings}/prospectiveCommunities/${groupId}`]: null,
    [`communityActiveMembers/${groupId}/${userId}`]: member,
    [`communityAlumni/${groupId}/${userId}`]: null,
    [`communityMembers/${groupId}/${userId}`]: member,
    [`communityProspects/${groupId}/${userId}`]: null,
    ...(!readGroup(database, groupId)?.isPrivate &&
      !database.read(hiddenPath(groupId, userId)) && {
        [`userProfiles/${userId}/groups/${groupId}`]: true,
      }),
  })
  return member
}

/** Returns false if the user isn't a member, otherwise the id of the new leader, if there is one. */
export function leaveGroup(
  database: Database,
  groupId: string,
  userId: string,
  {isRemoved = false} = {},
) {
  const member = findMember(database, groupId, userId)
  if (!member) return false
  const members = database.read<Record<string, MemberRecord>>(`communityMembers/${groupId}`) ?? {}
  const hasDues = database.read(`communityProfiles/${groupId}/membershipType`) === 'required'
  const statuses = hasDues
    ? database.read<Record<string, MembershipStatus>>(
        `stripe/subscriptions/membershipStatus/${groupId}`,
      )
    : null
  const successorId = findSuccessor(members, userId, statuses ?? {})
  if (successorId) setLeader(database, groupId, successorId)
  const now = Date.now()
  const settings = `userSettings/${userId}`
  const {notificationSettings} = readSettings(database, userId).groupSettings?.[groupId] ?? {}
  const isHiddenOnProfile = database.read(hiddenPath(groupId, userId))
  const owner = `communities/${groupId}/ownerId`
  const nextLeaderId = listLeaders(database, groupId).find(id => id !== userId)
  // The greeting for new members and the message about a voluntary membership stay, but no longer in their name.
  const authorPaths = [
    messageAuthorPath(groupId),
    `welcomeMessages/${groupId}/greeterUserId`,
  ].filter(path => database.read(path) === userId)
  const roles = readRoles(database, groupId).map(({id}) => [
    `communityRoleMembers/${groupId}/${id}/${userId}`,
    null,
  ])
  database.write({
    ...(member.hidden ? {} : buildMemberCountChange(groupId, -1)),
    ...Object.fromEntries(roles),
    ...(member.isLead && buildPayoutLinkRemoval(database, groupId)),
    ...(isRemoved && {
      ...buildRemovalRecord(groupId, userId),
      [invitedPlanPath(groupId, userId)]: null,
    }),
    ...(!nextLeaderId && !isRemoved && buildLastLeaderTopics(database, groupId, userId)),
    ...Object.fromEntries(authorPaths.map(path => [path, null])),
    // Messages from the group are sent in its owner's name.
    ...(nextLeaderId && database.read(owner) === userId && {[owner]: nextLeaderId}),
    [`${settings}/communities/${groupId}`]: null,
    [`${settings}/communityLastActivity/${groupId}`]: null,
    // A muted group stays muted after the user leaves, and if they join again. A hidden one stays hidden.
    [`${settings}/groupSettings/${groupId}`]: {isHiddenOnProfile, notificationSettings},
    [`${settings}/newGroupIds/${groupId}`]: null,
    [`communityActiveMembers/${groupId}/${userId}`]: null,
    [`communityAlumni/${groupId}/${userId}`]: {
      fullName: member.fullName,
      memberOrder: member.memberOrder,
      timestampCreation: now,
      timestampFirstJoined: member.timestampFirstJoined,
    },
    [`communityHiddenMembers/${groupId}/${userId}`]: null,
    [`communityMemberMetrics/${groupId}/${userId}`]: null,
    [`communityMembers/${groupId}/${userId}`]: null,
    [`communityProfiles/${groupId}/ambassadorUserIds/${userId}`]: null,
    [`communityProfiles/${groupId}/leadUserIds/${userId}`]: null,
    [`inAppBadges/${userId}/communityBottomNavBadges/${groupId}`]: null,
    [`inAppBadges/${userId}/communityLastActivity/${groupId}`]: null,
    [`unseenNews/${userId}/communityBottomNavBadges/${groupId}`]: null,
    [`userProfiles/${userId}/groups/${groupId}`]: null,
    [`deletions/communityScoped/${groupId}/${newKey()}`]: {
      memberId: userId,
      timestamp: now,
      type: 'MEMBER',
    },
  })
  return {successorId}
}
