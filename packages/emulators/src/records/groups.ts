import {findSuccessor} from '../../../components/src/model/groups/leaving/findSuccessor.ts'
import type {CommunityProfileRecord} from '../../../components/src/model/groups/profile/communityProfileRecord.ts'
import type {Database, Path, Stored} from '../database/Database.ts'
import {newId, newKey} from '../ids.ts'
import type {FollowUp} from '../World.ts'
import {changeMember, findMember, firstAdminPermissions, readRoles} from './membership.ts'
import type {MemberRecord, RoleRecord} from './membership.ts'
import {memberFields, readSettings} from './people.ts'
import {inLanguage, readsJapanese} from './readerLanguage.ts'

export type GroupProfile = Stored<CommunityProfileRecord>

/** Written by the back end itself, or by ways of their own. */
type OwnField =
  | 'ambassadorUserIds'
  | 'communityId'
  | 'communityLogo'
  | 'countryCode'
  | 'donationsDemo'
  | 'eSignDocuments'
  | 'freeTrialNumDays'
  | 'hasGroupSearch'
  | 'isGroupFull'
  | 'isPrivate'
  | 'latestEventCreationTimestamp'
  | 'latestPendingEventTimestamp'
  | 'leaderMessage'
  | 'leadUserIds'
  | 'marketplaceId'
  | 'membershipAcceptedProductIds'
  | 'membershipLaunchedAt'
  | 'membershipPlans'
  | 'membershipType'
  | 'metrics'
  | 'newMemberApprovalPolicy'
  | 'paidEventCutoffInHours'
  | 'presentmentCurrency'
  | 'priorityAccess'
  | 'vanityUrl'

const isTextOrNone = (value: unknown) => value === null || typeof value === 'string'

/** What those who lead a group may change of its profile, as it stands or through a callable. */
const editableProfileFields: Readonly<
  Record<Exclude<keyof CommunityProfileRecord, OwnField>, (value: unknown) => boolean>
> = {
  // A group is never without a name.
  communityName: value => typeof value === 'string' && value.trim() !== '',
  description: isTextOrNone,
  heroImageUrl: isTextOrNone,
  iconUrl: isTextOrNone,
  locationName: isTextOrNone,
  newMemberSettings: value => value === null || typeof value === 'object',
  requirements: isTextOrNone,
  timezone: isTextOrNone,
}

export const isProfileChange = (field: string, value: unknown) =>
  Object.entries(editableProfileFields).some(([name, check]) => name === field && check(value))

export const readGroup = (database: Database, groupId: string) =>
  database.read<GroupProfile>(`communityProfiles/${groupId}`)

/** A group that names no zone keeps the time of New York. */
export const zoneOfGroup = (database: Database, groupId: string) =>
  readGroup(database, groupId)?.timezone || 'America/New_York'

const countMembers = (groupId: string, change: number) => ({
  [`communityProfiles/${groupId}/metrics/countActiveMembers`]: {'.sv': {increment: change}},
})

export function createGroup(
  database: Database,
  {
    createdAt = Date.now(),
    groupId = newId(),
    name,
    ownerId,
    profile = {},
    settings = {},
  }: {
    createdAt?: number
    groupId?: string
    name: string
    ownerId: string
    profile?: Record<string, unknown>
    settings?: Record<string, unknown>
  },
) {
  const adminRole: RoleRecord = {
    communityId: groupId,
    createdAt,
    icon: 'shield',
    id: newId(),
    name: inLanguage(['Admin', '管理者'], readsJapanese(database, ownerId)),
    order: 0,
    permissions: firstAdminPermissions,
    roleType: 'admin',
    updatedAt: createdAt,
  }
  database.write({
    [`communities/${groupId}`]: {
      announcementThreadId: newId(),
      creationTimestamp: createdAt,
      name,
      ownerId,
      settings,
    },
    [`communityProfiles/${groupId}`]: {communityId: groupId, communityName: name, ...profile},
    [`communityRoles/${groupId}/${adminRole.id}`]: adminRole,
  })
  joinGroup(database, groupId, ownerId, {isWelcomed: true, joinedAt: createdAt})
  setLeader(database, groupId, ownerId)
  return groupId
}

/** Those who lead a group and those who represent it stand on its page. */
const showOnGroupPage = (database: Database, groupId: string, userId: string) => {
  const member = findMember(database, groupId, userId)
  const isShown = member?.isLead || member?.ambassadorStatus === 'active'
  database.write({
    [`communityProfiles/${groupId}/ambassadorUserIds/${userId}`]: isShown || null,
  })
}

export function setLeader(database: Database, groupId: string, userId: string, isLead = true) {
  const adminRole = readRoles(database, groupId).find(({roleType}) => roleType === 'admin')
  const mark = isLead || null
  changeMember(database, groupId, userId, {isLead: mark})
  database.write({
    [`communityProfiles/${groupId}/leadUserIds/${userId}`]: mark,
    ...(adminRole && {[`communityRoleMembers/${groupId}/${adminRole.id}/${userId}`]: mark}),
  })
  showOnGroupPage(database, groupId, userId)
}

export function setRepStatus(
  database: Database,
  groupId: string,
  userId: string,
  ambassadorStatus: 'active' | 'pending' | null,
) {
  changeMember(database, groupId, userId, {ambassadorStatus})
  showOnGroupPage(database, groupId, userId)
}

/**
 * Hidden members stand in a list that only those who lead the group still see. All of them change in
 * one write: each write counts the group anew.
 */
export function showMembers(
  database: Database,
  groupId: string,
  shown: Readonly<Record<string, boolean>>,
) {
  const now = Date.now()
  const changes: Record<string, unknown> = {}
  let added = 0
  for (const [userId, isShown] of Object.entries(shown)) {
    const member = findMember(database, groupId, userId)
    if (!member || Boolean(member.hidden) !== isShown) continue
    const changed: MemberRecord = {...member, hidden: isShown ? undefined : true, updatedAt: now}
    // Other phones may hold the member from before.
    const deletion = {memberId: userId, timestamp: now, type: 'MEMBER'}
    added += isShown ? 1 : -1
    changes[`communityActiveMembers/${groupId}/${userId}`] = isShown ? changed : null
    changes[`communityHiddenMembers/${groupId}/${userId}`] = isShown ? null : changed
    changes[`communityMembers/${groupId}/${userId}`] = changed
    changes[`deletions/communityScoped/${groupId}/hidden-${userId}`] = isShown ? null : deletion
  }
  if (Object.keys(changes).length > 0) {
    database.write({...countMembers(groupId, added), ...changes})
  }
}

/** Somebody who was asked by mail, and who follows that mail's link. */
type Invitee = {email?: string; userId?: string}

/** Whoever is in the group has no use for an invitation to it, however they came. */
function forgetInvites(database: Database, groupId: string, userId: string) {
  const {email = '', personalInviteIds = {}} = readSettings(database, userId)
  const used = Object.keys(personalInviteIds)
    .filter(inviteId => database.read(`invites/personal/${inviteId}/communityId`) === groupId)
    .map(inviteId => `userSettings/${userId}/personalInviteIds/${inviteId}`)
  const list = `invites/communityInvitees/${groupId}`
  const mailed = Object.entries(database.read<Record<string, Invitee>>(list) ?? {})
    .filter(
      ([, invitee]) =>
        invitee.userId === userId || (email !== '' && invitee.email === email.toLowerCase()),
    )
    .map(([inviteId]) => `${list}/${inviteId}`)
  const paths = [...used, ...mailed]
  if (paths.length > 0) database.write(Object.fromEntries(paths.map(path => [path, null])))
}

/** Everything that makes a person a member changes in one step; a member stays as they are. */
export function joinGroup(
  database: Database,
  groupId: string,
  userId: string,
  {
    changes = {},
    isWelcomed = false,
    joinedAt = Date.now(),
  }: {
    /** written in the same step, and for a member too */
    changes?: Record<string, unknown>
    isWelcomed?: boolean
    joinedAt?: number
  } = {},
): MemberRecord {
  forgetInvites(database, groupId, userId)
  const known = findMember(database, groupId, userId)
  if (known) {
    database.write(changes)
    return known
  }
  const alumni = database.read<MemberRecord>(`communityAlumni/${groupId}/${userId}`)
  const member: MemberRecord = {
    ...memberFields(readSettings(database, userId)),
    joinTimestamp: joinedAt,
    timestampFirstJoined: alumni?.timestampFirstJoined ?? joinedAt,
    updatedAt: joinedAt,
  }
  const settings = `userSettings/${userId}`
  database.write({
    ...changes,
    ...countMembers(groupId, 1),
    [`${settings}/communities/${groupId}`]: true,
    [`${settings}/communityLastActivity/${groupId}`]: joinedAt,
    [`${settings}/groupSettings/${groupId}/onboardingRequired`]: isWelcomed ? null : true,
    [`${settings}/prospectiveCommunities/${groupId}`]: null,
    [`communityActiveMembers/${groupId}/${userId}`]: member,
    [`communityAlumni/${groupId}/${userId}`]: null,
    [`communityMembers/${groupId}/${userId}`]: member,
    [`communityProspects/${groupId}/${userId}`]: null,
    ...(!readGroup(database, groupId)?.isPrivate && {
      [`userProfiles/${userId}/groups/${groupId}`]: true,
    }),
  })
  return member
}

/** Answers false for whoever is no member, and else who leads the group from now on, if that changes. */
export function leaveGroup(database: Database, groupId: string, userId: string) {
  const member = findMember(database, groupId, userId)
  if (!member) return false
  const members = database.read<Record<string, MemberRecord>>(`communityMembers/${groupId}`) ?? {}
  const successorId = findSuccessor(members, userId)
  if (successorId) setLeader(database, groupId, successorId)
  const now = Date.now()
  const settings = `userSettings/${userId}`
  const owner = `communities/${groupId}/ownerId`
  const heirId =
    successorId ?? Object.keys(members).find(id => id !== userId && members[id]?.isLead === true)
  const greeter = `welcomeMessages/${groupId}/greeterUserId`
  const roles = readRoles(database, groupId).map(({id}) => [
    `communityRoleMembers/${groupId}/${id}/${userId}`,
    null,
  ])
  database.write({
    ...(member.hidden ? {} : countMembers(groupId, -1)),
    ...Object.fromEntries(roles),
    ...(database.read(greeter) === userId && {[greeter]: null}),
    // The group speaks to its members in its owner's name.
    ...(heirId && database.read(owner) === userId && {[owner]: heirId}),
    [`${settings}/communities/${groupId}`]: null,
    [`${settings}/communityLastActivity/${groupId}`]: null,
    [`${settings}/groupSettings/${groupId}`]: null,
    [`${settings}/newGroupIds/${groupId}`]: null,
    [`communityActiveMembers/${groupId}/${userId}`]: null,
    [`communityAlumni/${groupId}/${userId}`]: {
      fullName: member.fullName,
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

/** What the join button reads, repeated from the group's own record. */
function repeatGroupSettings(database: Database, groupId: string) {
  const record = database.read<{name?: string; settings?: GroupProfile; type?: string}>(
    `communities/${groupId}`,
  )
  if (!record) return
  const profile = `communityProfiles/${groupId}`
  const isPrivate = record.settings?.isPrivate ?? false
  const hasOpened = !isPrivate && readGroup(database, groupId)?.isPrivate === true
  const policy = record.settings?.newMemberApprovalPolicy ?? 'automatic'
  database.write({
    [`${profile}/communityName`]: record.name,
    [`${profile}/isPrivate`]: isPrivate,
    // The app takes the support team's members for staff.
    [`${profile}/newMemberApprovalPolicy`]: record.type === 'support' ? 'manual' : policy,
  })
  if (!isPrivate && !hasOpened) return
  // Who belongs to it is open to everybody as long as the group is.
  const changed = Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})
    .filter(userId => isPrivate || !database.read(hiddenPath(groupId, userId)))
    .map(userId => [`userProfiles/${userId}/groups/${groupId}`, isPrivate ? null : true] as const)
    .filter(([path, value]) => database.read(path) !== value)
  if (changed.length > 0) database.write(Object.fromEntries(changed))
}

const hiddenPath = (groupId: string, userId: string) =>
  `userSettings/${userId}/groupSettings/${groupId}/isHiddenOnProfile`

/** Whoever hides a group on their profile stays hidden, also after it was private for a while. */
function keepChoice(database: Database, groupId: string, userId: string) {
  if (!findMember(database, groupId, userId) || readGroup(database, groupId)?.isPrivate) return
  const isHidden = database.read(`userProfiles/${userId}/groups/${groupId}`) === null || null
  const path = hiddenPath(groupId, userId)
  if (database.read(path) !== isHidden) database.write({[path]: isHidden})
}

/** A card of the search shows no more than three lines. */
const cutToCard = (description = '') =>
  description.length > 200 ? `${[...description].slice(0, 200).join('').trimEnd()}…` : description

/** Groups that want to be found stand in the index that the search by name reads. */
function indexGroup(database: Database, groupId: string) {
  const profile = readGroup(database, groupId)
  const entry =
    profile && !profile.isPrivate
      ? {
          communityName: profile.communityName,
          description: cutToCard(profile.description),
          heroImageUrl: profile.heroImageUrl,
          iconUrl: profile.iconUrl,
          locationName: profile.locationName,
          memberCount: profile.metrics?.countActiveMembers,
        }
      : null
  database.write({[`communitySearchIndex/${groupId}`]: entry})
}

export const followGroups: FollowUp = ({database}, paths) => {
  const settings = new Set<string>()
  const profiles = new Set<string>()
  const withdrawn: Path[] = []
  for (const [area, id, field, key] of paths) {
    if (!id) continue
    const isRepeated = !field || ['name', 'settings', 'type'].includes(field)
    if (area === 'communities' && isRepeated) settings.add(id)
    if (area === 'communityProfiles') profiles.add(id)
    if (area === 'userProfiles' && field === 'groups' && key) keepChoice(database, key, id)
    // Whoever takes a request to join back also leaves the group's list of requests.
    const request = field === 'prospectiveCommunities' && key && ['communityProspects', key, id]
    if (area !== 'userSettings' || !request) continue
    if (!database.get([area, id, field, key]) && database.get(request)) withdrawn.push(request)
  }
  for (const groupId of settings) repeatGroupSettings(database, groupId)
  for (const groupId of profiles) indexGroup(database, groupId)
  if (withdrawn.length > 0) database.apply(withdrawn.map(path => [path, null]))
}
