import type {PersonalInvite} from '../../../components/src/model/invites/personalInvite.ts'
import type {Database, Path} from '../database/Database.ts'
import {isAdmitted} from '../records/admission.ts'
import {readAnswer, readEvent} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {canEditEvent} from '../events/eventRights.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import type {Invitee} from '../records/groupMembers.ts'
import {findMember, isLeader, readPermissions, readRoles} from '../records/membership.ts'
import {memberFields, publicSettingFields, readSettings} from '../records/people.ts'
import {listConfirmedAddresses} from '../signIn/Accounts.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {DatabaseTrigger, World} from '../World.ts'

export const invitePath = (inviteId: string) => `invites/personal/${inviteId}`

export const readInvite = (database: Database, inviteId: string) =>
  database.read<PersonalInvite>(invitePath(inviteId))

const readInvites = (database: Database) =>
  Object.entries(database.read<Record<string, PersonalInvite>>('invites/personal') ?? {})

const sincePath = (inviteId: string) => `invites/since/${inviteId}`

/**
 * When an invite with this id was first stored, by the server's clock. Stays available after the invite is
 * deleted.
 */
export const readInviteStart = (database: Database, inviteId: string) =>
  database.read<number>(sincePath(inviteId)) ?? readInvite(database, inviteId)?.creationTimestamp

/**
 * Stores when each invite id was first used. The time is kept after the invite is deleted, so that nobody can
 * reuse the id of a known link for another invite.
 */
export function markUsedInviteIds(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
) {
  const creationTimes: Record<string, number> = {}
  for (const [[area, list, inviteId]] of changes) {
    if (area !== 'invites' || list !== 'personal' || !inviteId) continue
    if (database.read(sincePath(inviteId)) !== null) continue
    creationTimes[sincePath(inviteId)] = readInviteStart(database, inviteId) ?? Date.now()
  }
  return creationTimes
}

const removeInvites = (
  database: Database,
  invites: readonly (readonly [string, PersonalInvite])[],
) =>
  invites.length > 0 &&
  database.write(Object.fromEntries(invites.map(([inviteId]) => [invitePath(inviteId), null])))

const readRoleInvites = (database: Database, groupId: string, roleId: string) =>
  readInvites(database).filter(
    ([, invite]) => invite.communityId === groupId && invite.roleId === roleId,
  )

export const removeRoleInvites = (database: Database, groupId: string, roleId: string) =>
  removeInvites(database, readRoleInvites(database, groupId, roleId))

/** Whether there is an invite link that grants the role. */
export const isRoleOffered = (database: Database, groupId: string, roleId: string) =>
  readRoleInvites(database, groupId, roleId).length > 0

/** Stores who invited a user to a group. Only the first inviter counts. */
export function recordInviter(database: Database, userId: string, inviteId: string) {
  const {communityId, eventId = '', owner} = readInvite(database, inviteId) ?? {}
  const groupId = communityId || database.read<string>(`events/v2/${eventId}/communityId`)
  const invitee = `invites/communityInvitees/${groupId}/${inviteId}`
  // Skips the sender, who may open their own link.
  if (groupId && owner?.userId !== userId && database.read(invitee) !== null) {
    const isMember = findMember(database, groupId, userId) !== null
    database.write(isMember ? {[invitee]: null} : {[`${invitee}/userId`]: userId})
  }
  const lists = ['communityInviters', 'communityMembers', 'communityAlumni']
  const isKnownInGroup = lists.some(list => database.read(`${list}/${groupId}/${userId}`) !== null)
  if (!groupId || !owner?.userId || owner.userId === userId || isKnownInGroup) return
  database.write({[`communityInviters/${groupId}/${userId}`]: owner.userId})
}

/** Whether a member has permission to invite others. */
function hasInvitePermission(database: Database, groupId: string, userId = '') {
  const {admin, invitesCreate} = readPermissions(database, groupId, userId)
  return admin === true || invitesCreate === true
}

/**
 * Whether a member can invite now. Members who still have to pay or sign a waiver can't, and invites that
 * they sent earlier don't work until they have.
 */
export const isAdmittedInviter = (database: Database, groupId: string, userId: string) =>
  readPermissions(database, groupId, userId).admin === true ||
  (hasInvitePermission(database, groupId, userId) && isAdmitted(database, groupId, userId))

export const canInvite = (database: Database, groupId: string, person: Person) =>
  isLeader(database, groupId, person) || isAdmittedInviter(database, groupId, person.userId)

/** Users who can edit an event, or invite to its group, can invite to the event. */
export const canInviteToEvent = (database: Database, event: EventRecord, person: Person) =>
  canEditEvent(database, event, person) ||
  (!!event.communityId && canInvite(database, event.communityId, person))

const isOwnerAdmin = (database: Database, groupId: string, {owner}: PersonalInvite) =>
  readPermissions(database, groupId, owner?.userId ?? '').admin === true

/**
 * Deletes personal invites whose sender can no longer invite, and role invites whose role was deleted or
 * whose sender is no longer an admin.
 */
function removeInvalidInvites(database: Database, groupId: string) {
  const roleIds = new Set(readRoles(database, groupId).map(({id}) => id))
  const invalid = readInvites(database).filter(([, invite]) => {
    const {communityId, owner, roleId = '', type} = invite
    if (communityId !== groupId) return false
    if (type === 'role') return !roleIds.has(roleId) || !isOwnerAdmin(database, groupId, invite)
    return type === 'personal' && !hasInvitePermission(database, groupId, owner?.userId)
  })
  removeInvites(database, invalid)
}

/**
 * Keeps the free trial in a plan's invite links up to date. The app omits it each time it stores a link. If
 * the plan is no longer available or the sender is no longer an admin, the plan is removed from the link.
 */
function updatePlanInvites(database: Database, groupId: string) {
  const {freeTrialNumDays, membershipPlans} = readPaymentSettings(database, groupId)
  const days = freeTrialNumDays || undefined
  const changes: Record<string, number | null> = {}
  for (const [inviteId, invite] of readInvites(database)) {
    const {communityId, membership} = invite
    const planId = membership?.membershipTierId
    if (communityId !== groupId || !planId) continue
    const path = `${invitePath(inviteId)}/membership`
    const isAvailable = membershipPlans?.[planId]?.active && isOwnerAdmin(database, groupId, invite)
    if (!isAvailable) changes[path] = null
    else if (membership.freeTrialDurationDays !== days) {
      changes[`${path}/freeTrialDurationDays`] = days ?? null
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** Removes deleted invites from the users' pending invites. */
function removePendingInvites(database: Database, inviteIds: readonly string[]) {
  const pending = Object.keys(database.read<object>('userSettings') ?? {})
    .flatMap(userId => inviteIds.map(id => `userSettings/${userId}/personalInviteIds/${id}`))
    .filter(path => database.read(path) !== null)
  if (pending.length > 0) database.write(Object.fromEntries(pending.map(path => [path, null])))
}

/** Removes pending invites to an event when the user responds or the event is canceled or deleted. */
function removeAnsweredEventInvites(database: Database, paths: readonly Path[]) {
  const stale: string[] = []
  for (const [area, version, eventId, attendeeId] of paths) {
    if (version !== 'v2' || !eventId) continue
    const event = readEvent(database, eventId)
    const isCanceled = !event || event.canceled === true
    const isAnswer = area === 'eventAttendance' && attendeeId
    if (!isAnswer && !(area === 'events' && isCanceled)) continue
    for (const userId of isAnswer
      ? [attendeeId]
      : Object.keys(database.read<object>('userSettings') ?? {})) {
      if (!isCanceled && readAnswer(database, eventId, userId)?.going === 'invited') continue
      const inviteIds = Object.keys(readSettings(database, userId).personalInviteIds ?? {})
      const eventInviteIds = inviteIds.filter(id => readInvite(database, id)?.eventId === eventId)
      stale.push(...eventInviteIds.map(id => `userSettings/${userId}/personalInviteIds/${id}`))
    }
  }
  if (stale.length > 0) database.write(Object.fromEntries(stale.map(path => [path, null])))
}

/** When an address last got an invite by e-mail, for the group or event in `target`. */
export const mailedPath = (target: string, email: string) =>
  `invites/mailed/${target}/${Buffer.from(email).toString('base64url')}`

/** The user's confirmed e-mail addresses. The address in their settings can be anybody's. */
function listConfirmedEmails({accounts}: World, userId: string) {
  const account = accounts.get(userId)
  const confirmed = account ? listConfirmedAddresses(account) : []
  return confirmed.filter(address => address.includes('@')).map(address => address.toLowerCase())
}

/** Removes users from a group's list of invited people when they joined in another way. */
function removeArrivedInvitees(world: World, groupId: string, userId: string) {
  const {database} = world
  const list = `invites/communityInvitees/${groupId}`
  const invitees = Object.entries(database.read<Record<string, Invitee>>(list) ?? {})
  if (invitees.length === 0 || !findMember(database, groupId, userId)) return
  const addresses = listConfirmedEmails(world, userId)
  const arrivedInvitees = invitees.filter(([, {email = ''}]) =>
    addresses.includes(email.toLowerCase()),
  )
  if (arrivedInvitees.length === 0) return
  database.write(
    Object.fromEntries(arrivedInvitees.map(([inviteId]) => [`${list}/${inviteId}`, null])),
  )
}

/**
 * Checks the user's groups again after they confirm an e-mail address, which can be long after they joined
 * with their phone number.
 */
export function removeArrivedInviteesOfUser(world: World, userId: string) {
  const {communities = {}} = readSettings(world.database, userId)
  for (const groupId of Object.keys(communities)) removeArrivedInvitees(world, groupId, userId)
}

/** Whether a member of the group has confirmed the e-mail address. */
export const isMembersAddress = ({accounts, database}: World, groupId: string, email: string) =>
  accounts
    .all()
    .some(
      ({userId}) => accounts.hasConfirmed(userId, email) && findMember(database, groupId, userId),
    )

/**
 * Removes a deleted user from all invites. Their links continue to work without a sender; their addresses are
 * removed from invites and from the lists of invited people.
 */
export function removeUserFromInvites(world: World, userId: string) {
  const {database} = world
  const addresses = listConfirmedEmails(world, userId)
  const isUsersEmail = (email = '') => addresses.includes(email.toLowerCase())
  const changes: Record<string, null> = {}
  for (const [inviteId, {invitee, owner}] of readInvites(database)) {
    if (owner?.userId === userId) changes[`${invitePath(inviteId)}/owner`] = null
    if (isUsersEmail(invitee?.email)) changes[`${invitePath(inviteId)}/invitee`] = null
  }
  const inviteesByGroup =
    database.read<Record<string, Record<string, Invitee>>>('invites/communityInvitees') ?? {}
  for (const [groupId, invitees] of Object.entries(inviteesByGroup)) {
    for (const [inviteId, invitee] of Object.entries(invitees)) {
      if (invitee.userId !== userId && !isUsersEmail(invitee.email)) continue
      changes[`invites/communityInvitees/${groupId}/${inviteId}`] = null
    }
  }
  for (const target of Object.keys(database.read<object>('invites/mailed') ?? {})) {
    for (const email of addresses) changes[mailedPath(target, email)] = null
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/**
 * Sets the sender's name and photo in their invites from the server's data, because clients could write any
 * name.
 */
function updateInviteOwner(database: Database, userId: string, invites = readInvites(database)) {
  if (database.read(`userSettings/${userId}`) === null) return
  const {fullName: name, profilePhotoUrl} = memberFields(readSettings(database, userId))
  const changes = invites
    .filter(
      ([, {owner}]) =>
        owner?.userId === userId &&
        ((owner.name ?? '') !== name || (owner.profilePictureUrl ?? '') !== profilePhotoUrl),
    )
    .map(([inviteId]) => [
      `${invitePath(inviteId)}/owner`,
      {name, profilePictureUrl: profilePhotoUrl, userId},
    ])
  if (changes.length > 0) database.write(Object.fromEntries(changes))
}

/** Whether a write may have changed permissions in a group. */
const affectsPermissions = (database: Database, [area = '', groupId, userId, field]: Path) => {
  if (!groupId) return false
  if (area === 'communityRoles' || area === 'communityRoleMembers') return true
  if (area !== 'communityMembers' || !userId) return false
  return field === 'isLead' || (!field && database.read(`${area}/${groupId}/${userId}`) === null)
}

export const onInvitesChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  removeAnsweredEventInvites(database, paths)
  const deletedIds: string[] = []
  const groupsWithNewPlans = new Set<string>()
  const groupsWithNewRights = new Set<string>()
  for (const path of paths) {
    const [area, branch = '', list = '', groupId = ''] = path
    if (area === 'userSettings' && branch && publicSettingFields.has(list))
      updateInviteOwner(database, branch)
    if (area === 'invites' && branch === 'personal' && list) {
      const invite = readInvite(database, list)
      const {communityId, membership, owner} = invite ?? {}
      if (!invite) deletedIds.push(list)
      if (invite && owner?.userId) updateInviteOwner(database, owner.userId, [[list, invite]])
      if (communityId && membership) groupsWithNewPlans.add(communityId)
    }
    if (area === 'stripe' && branch === 'subscriptions' && list === 'groupSettings' && groupId) {
      groupsWithNewPlans.add(groupId)
    }
    // Here `branch` is the group's id and `list` the user's.
    if (area === 'communityMembers' && list && !groupId) removeArrivedInvitees(world, branch, list)
    if (affectsPermissions(database, path)) groupsWithNewRights.add(branch)
  }
  for (const groupId of groupsWithNewRights) removeInvalidInvites(database, groupId)
  for (const groupId of groupsWithNewPlans.union(groupsWithNewRights))
    updatePlanInvites(database, groupId)
  if (deletedIds.length > 0) removePendingInvites(database, deletedIds)
}
