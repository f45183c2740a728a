import type {PersonalInvite} from '../../../components/src/model/invites/personalInvite.ts'
import type {Database} from '../database/Database.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {canEditEvent} from '../events/eventRights.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import {findMember, isLeader, readPermissions, readRoles} from '../records/membership.ts'
import {memberFields, personalFields, readSettings} from '../records/people.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {FollowUp} from '../World.ts'

export const invitePath = (inviteId: string) => `invites/personal/${inviteId}`

export const readInvite = (database: Database, inviteId: string) =>
  database.read<PersonalInvite>(invitePath(inviteId))

const readInvites = (database: Database) =>
  Object.entries(database.read<Record<string, PersonalInvite>>('invites/personal') ?? {})

/** Whether a link that gives the role was passed on: whoever follows it reads what they get. */
export const isRoleOffered = (database: Database, groupId: string, roleId: string) =>
  readInvites(database).some(
    ([, invite]) => invite.communityId === groupId && invite.roleId === roleId,
  )

/** Remembers whose invitation brings somebody into a group; the first one counts. */
export function noteInviter(database: Database, userId: string, inviteId: string) {
  const {communityId, eventId = '', owner} = readInvite(database, inviteId) ?? {}
  const groupId = communityId || database.read<string>(`events/v2/${eventId}/communityId`)
  const invitee = `invites/communityInvitees/${groupId}/${inviteId}`
  if (groupId && !findMember(database, groupId, userId) && database.read(invitee) !== null) {
    database.write({[`${invitee}/userId`]: userId})
  }
  const lists = ['communityInviters', 'communityMembers', 'communityAlumni']
  const isKnown = lists.some(list => database.read(`${list}/${groupId}/${userId}`) !== null)
  if (!groupId || !owner?.userId || owner.userId === userId || isKnown) return
  database.write({[`communityInviters/${groupId}/${userId}`]: owner.userId})
}

export const canInvite = (database: Database, groupId: string, person: Person) =>
  isLeader(database, groupId, person) ||
  readPermissions(database, groupId, person.userId).invitesCreate === true

/** Those who run an event may invite to it, and so may whoever invites to its group. */
export const canInviteToEvent = (database: Database, event: EventRecord, person: Person) =>
  canEditEvent(database, event, person) ||
  (!!event.communityId && canInvite(database, event.communityId, person))

/** A role can be given away only while there is one, and while its giver leads the group. */
function removeIdleRoleInvites(database: Database, groupId: string) {
  const roleIds = new Set(readRoles(database, groupId).map(({id}) => id))
  const idle = readInvites(database).filter(
    ([, {communityId, owner, roleId = '', type}]) =>
      communityId === groupId &&
      type === 'role' &&
      !(roleIds.has(roleId) && readPermissions(database, groupId, owner?.userId ?? '').admin),
  )
  if (idle.length === 0) return
  database.write(Object.fromEntries(idle.map(([inviteId]) => [invitePath(inviteId), null])))
}

/**
 * The link of a plan names the trial that the group offers now. The app writes its record afresh for
 * each way of passing it on, without the trial.
 */
function matchTrials(database: Database, groupId: string) {
  const days = readPaymentSettings(database, groupId).freeTrialNumDays || undefined
  const outdated = readInvites(database).filter(
    ([, {communityId, membership}]) =>
      communityId === groupId &&
      membership?.membershipTierId &&
      membership.freeTrialDurationDays !== days,
  )
  if (outdated.length === 0) return
  const path = (inviteId: string) => `${invitePath(inviteId)}/membership/freeTrialDurationDays`
  database.write(Object.fromEntries(outdated.map(([inviteId]) => [path(inviteId), days ?? null])))
}

/** Whoever opens an invitation reads who sent it, whatever name the sender's phone has written there. */
function repeatOwner(database: Database, userId: string, invites = readInvites(database)) {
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

export const followInvites: FollowUp = ({database}, paths) => {
  const groupsWithNewRoles = new Set<string>()
  const groupsWithNewTrials = new Set<string>()
  for (const [area, branch = '', list = '', groupId = ''] of paths) {
    if (area === 'userSettings' && branch && personalFields.has(list)) repeatOwner(database, branch)
    if (area === 'invites' && branch === 'personal' && list) {
      const invite = readInvite(database, list)
      const {communityId, membership, owner} = invite ?? {}
      if (invite && owner?.userId) repeatOwner(database, owner.userId, [[list, invite]])
      if (communityId && membership) groupsWithNewTrials.add(communityId)
    }
    if (area === 'stripe' && branch === 'subscriptions' && list === 'groupSettings' && groupId) {
      groupsWithNewTrials.add(groupId)
    }
    if (branch && (area === 'communityRoles' || area === 'communityRoleMembers')) {
      groupsWithNewRoles.add(branch)
    }
  }
  for (const groupId of groupsWithNewRoles) removeIdleRoleInvites(database, groupId)
  for (const groupId of groupsWithNewTrials) matchTrials(database, groupId)
}
