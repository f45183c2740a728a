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

/** Since when there has been an invitation with this id, whatever has become of it; by our own clock. */
export const readInviteStart = (database: Database, inviteId: string) =>
  database.read<number>(sincePath(inviteId)) ?? readInvite(database, inviteId)?.creationTimestamp

/** The mark outlives the invitation: whoever knows a link that is gone can't lead it elsewhere. */
export function markUsedInviteIds(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
) {
  const marks: Record<string, number> = {}
  for (const [[area, list, inviteId]] of changes) {
    if (area !== 'invites' || list !== 'personal' || !inviteId) continue
    if (database.read(sincePath(inviteId)) !== null) continue
    marks[sincePath(inviteId)] = readInviteStart(database, inviteId) ?? Date.now()
  }
  return marks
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

/** Whether a link that gives the role was passed on: whoever follows it reads what they get. */
export const isRoleOffered = (database: Database, groupId: string, roleId: string) =>
  readRoleInvites(database, groupId, roleId).length > 0

/** Remembers whose invitation brings somebody into a group; the first one counts. */
export function recordInviter(database: Database, userId: string, inviteId: string) {
  const {communityId, eventId = '', owner} = readInvite(database, inviteId) ?? {}
  const groupId = communityId || database.read<string>(`events/v2/${eventId}/communityId`)
  const invitee = `invites/communityInvitees/${groupId}/${inviteId}`
  // Whoever sent it may look at it as well.
  if (groupId && owner?.userId !== userId && database.read(invitee) !== null) {
    const isHere = findMember(database, groupId, userId) !== null
    database.write(isHere ? {[invitee]: null} : {[`${invitee}/userId`]: userId})
  }
  const lists = ['communityInviters', 'communityMembers', 'communityAlumni']
  const isKnown = lists.some(list => database.read(`${list}/${groupId}/${userId}`) !== null)
  if (!groupId || !owner?.userId || owner.userId === userId || isKnown) return
  database.write({[`communityInviters/${groupId}/${userId}`]: owner.userId})
}

/** Whether the group lets a member bring others in. */
export function hasInvitePermission(database: Database, groupId: string, userId = '') {
  const {admin, invitesCreate} = readPermissions(database, groupId, userId)
  return admin === true || invitesCreate === true
}

/** Whoever has to pay or sign first invites nobody until then, nor does what they have sent before. */
export const isAdmittedInviter = (database: Database, groupId: string, userId: string) =>
  readPermissions(database, groupId, userId).admin === true ||
  (hasInvitePermission(database, groupId, userId) && isAdmitted(database, groupId, userId))

export const canInvite = (database: Database, groupId: string, person: Person) =>
  isLeader(database, groupId, person) || isAdmittedInviter(database, groupId, person.userId)

/** Those who run an event may invite to it, and so may whoever invites to its group. */
export const canInviteToEvent = (database: Database, event: EventRecord, person: Person) =>
  canEditEvent(database, event, person) ||
  (!!event.communityId && canInvite(database, event.communityId, person))

const isOwnerAdmin = (database: Database, groupId: string, {owner}: PersonalInvite) =>
  readPermissions(database, groupId, owner?.userId ?? '').admin === true

/**
 * An invitation that opens a closed door holds as long as its sender may invite. A role can be given
 * away only while there is one, and while its giver leads the group.
 */
function removeInvalidInvites(database: Database, groupId: string) {
  const roleIds = new Set(readRoles(database, groupId).map(({id}) => id))
  const idle = readInvites(database).filter(([, invite]) => {
    const {communityId, owner, roleId = '', type} = invite
    if (communityId !== groupId) return false
    if (type === 'role') return !roleIds.has(roleId) || !isOwnerAdmin(database, groupId, invite)
    return type === 'personal' && !hasInvitePermission(database, groupId, owner?.userId)
  })
  removeInvites(database, idle)
}

/**
 * The link of a plan names the trial that the group offers now. The app writes its record afresh for
 * each way of passing it on, without the trial. Once nobody gets the plan by it, it promises none.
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
    const isGranted = membershipPlans?.[planId]?.active && isOwnerAdmin(database, groupId, invite)
    if (!isGranted) changes[path] = null
    else if (membership.freeTrialDurationDays !== days) {
      changes[`${path}/freeTrialDurationDays`] = days ?? null
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** Nobody is asked to answer an invitation that is no more. */
function removePendingInvites(database: Database, inviteIds: readonly string[]) {
  const pending = Object.keys(database.read<object>('userSettings') ?? {})
    .flatMap(userId => inviteIds.map(id => `userSettings/${userId}/personalInviteIds/${id}`))
    .filter(path => database.read(path) !== null)
  if (pending.length > 0) database.write(Object.fromEntries(pending.map(path => [path, null])))
}

/** An invitation to an event waits for an answer, as long as there is an event to come to. */
function removeAnsweredEventInvites(database: Database, paths: readonly Path[]) {
  const stale: string[] = []
  for (const [area, version, eventId, attendeeId] of paths) {
    if (version !== 'v2' || !eventId) continue
    const event = readEvent(database, eventId)
    const isOff = !event || event.canceled === true
    const hasAnswer = area === 'eventAttendance' && attendeeId
    if (!hasAnswer && !(area === 'events' && isOff)) continue
    for (const userId of hasAnswer
      ? [attendeeId]
      : Object.keys(database.read<object>('userSettings') ?? {})) {
      if (!isOff && readAnswer(database, eventId, userId)?.going === 'invited') continue
      const asked = Object.keys(readSettings(database, userId).personalInviteIds ?? {})
      const toEvent = asked.filter(id => readInvite(database, id)?.eventId === eventId)
      stale.push(...toEvent.map(id => `userSettings/${userId}/personalInviteIds/${id}`))
    }
  }
  if (stale.length > 0) database.write(Object.fromEntries(stale.map(path => [path, null])))
}

/** When an address was last written to, for the group or event that `target` names. */
export const mailedPath = (target: string, email: string) =>
  `invites/mailed/${target}/${Buffer.from(email).toString('base64url')}`

/** Anybody can write anybody's address into their settings: only where they have shown it to be theirs. */
function listConfirmedEmails({accounts}: World, userId: string) {
  const account = accounts.get(userId)
  const confirmed = account ? listConfirmedAddresses(account) : []
  return confirmed.filter(address => address.includes('@')).map(address => address.toLowerCase())
}

/** A group waits no longer for those who have come by another way than its mail. */
function removeArrivedInvitees(world: World, groupId: string, userId: string) {
  const {database} = world
  const list = `invites/communityInvitees/${groupId}`
  const awaited = Object.entries(database.read<Record<string, Invitee>>(list) ?? {})
  if (awaited.length === 0 || !findMember(database, groupId, userId)) return
  const addresses = listConfirmedEmails(world, userId)
  const arrived = awaited.filter(([, {email = ''}]) => addresses.includes(email.toLowerCase()))
  if (arrived.length === 0) return
  database.write(Object.fromEntries(arrived.map(([inviteId]) => [`${list}/${inviteId}`, null])))
}

/** Whoever has come with their number alone may prove their address much later. */
export function removeArrivedInviteesOfUser(world: World, userId: string) {
  const {communities = {}} = readSettings(world.database, userId)
  for (const groupId of Object.keys(communities)) removeArrivedInvitees(world, groupId, userId)
}

/** Whether a member of the group has shown the address to be theirs. */
export const isMembersAddress = ({accounts, database}: World, groupId: string, email: string) =>
  accounts
    .all()
    .some(
      ({userId}) => accounts.hasConfirmed(userId, email) && findMember(database, groupId, userId),
    )

/**
 * The links of whoever deletes their account go on leading where they led, in nobody's name. What was
 * mailed to them no longer tells their address, nor does a group wait for them.
 */
export function removeUserFromInvites(world: World, userId: string) {
  const {database} = world
  const addresses = listConfirmedEmails(world, userId)
  const isTheirs = (email = '') => addresses.includes(email.toLowerCase())
  const changes: Record<string, null> = {}
  for (const [inviteId, {invitee, owner}] of readInvites(database)) {
    if (owner?.userId === userId) changes[`${invitePath(inviteId)}/owner`] = null
    if (isTheirs(invitee?.email)) changes[`${invitePath(inviteId)}/invitee`] = null
  }
  const awaited =
    database.read<Record<string, Record<string, Invitee>>>('invites/communityInvitees') ?? {}
  for (const [groupId, invitees] of Object.entries(awaited)) {
    for (const [inviteId, invitee] of Object.entries(invitees)) {
      if (invitee.userId !== userId && !isTheirs(invitee.email)) continue
      changes[`invites/communityInvitees/${groupId}/${inviteId}`] = null
    }
  }
  for (const target of Object.keys(database.read<object>('invites/mailed') ?? {})) {
    for (const email of addresses) changes[mailedPath(target, email)] = null
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** Whoever opens an invitation reads who sent it, whatever name the sender's phone has written there. */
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

/** Whether a write may have changed who may do what in a group. */
const affectsPermissions = (database: Database, [area = '', groupId, userId, field]: Path) => {
  if (!groupId) return false
  if (area === 'communityRoles' || area === 'communityRoleMembers') return true
  if (area !== 'communityMembers' || !userId) return false
  return field === 'isLead' || (!field && database.read(`${area}/${groupId}/${userId}`) === null)
}

export const onInvitesChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  removeAnsweredEventInvites(database, paths)
  const goneIds: string[] = []
  const groupsWithNewPlans = new Set<string>()
  const groupsWithNewRights = new Set<string>()
  for (const path of paths) {
    const [area, branch = '', list = '', groupId = ''] = path
    if (area === 'userSettings' && branch && publicSettingFields.has(list))
      updateInviteOwner(database, branch)
    if (area === 'invites' && branch === 'personal' && list) {
      const invite = readInvite(database, list)
      const {communityId, membership, owner} = invite ?? {}
      if (!invite) goneIds.push(list)
      if (invite && owner?.userId) updateInviteOwner(database, owner.userId, [[list, invite]])
      if (communityId && membership) groupsWithNewPlans.add(communityId)
    }
    if (area === 'stripe' && branch === 'subscriptions' && list === 'groupSettings' && groupId) {
      groupsWithNewPlans.add(groupId)
    }
    if (area === 'communityMembers' && list && !groupId) removeArrivedInvitees(world, branch, list)
    if (affectsPermissions(database, path)) groupsWithNewRights.add(branch)
  }
  for (const groupId of groupsWithNewRights) removeInvalidInvites(database, groupId)
  for (const groupId of groupsWithNewPlans.union(groupsWithNewRights))
    updatePlanInvites(database, groupId)
  if (goneIds.length > 0) removePendingInvites(database, goneIds)
}
