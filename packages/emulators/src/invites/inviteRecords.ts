import type {Database} from '../database/Database.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {canEditEvent} from '../events/eventRights.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import type {FollowUp} from '../records/followUps.ts'
import {isLeader, readPermissions, readRoles} from '../records/membership.ts'
import type {Person} from '../signIn/Accounts.ts'

export type InviteRecord = {
  communityId?: string
  creationTimestamp?: number
  deeplink?: string
  eventId?: string
  invitee?: {email?: string}
  membership?: {
    freeTrialDurationDays?: number
    freeTrialEnd?: number
    membershipTierId?: string
  }
  owner?: {name?: string; profilePictureUrl?: string; userId?: string}
  roleId?: string
  source?: string
  type?: string
}

export const invitePath = (inviteId: string) => `invites/personal/${inviteId}`

export const readInvite = (database: Database, inviteId: string) =>
  database.read<InviteRecord>(invitePath(inviteId))

const readInvites = (database: Database) =>
  Object.entries(database.read<Record<string, InviteRecord>>('invites/personal') ?? {})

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

/** The app writes a record afresh for each way of passing the link on, without the plan's trial. */
function addTrial(database: Database, inviteId: string) {
  const {communityId, membership} = readInvite(database, inviteId) ?? {}
  if (!communityId || !membership?.membershipTierId || membership.freeTrialDurationDays) return
  const days = readPaymentSettings(database, communityId).freeTrialNumDays
  if (days) database.write({[`${invitePath(inviteId)}/membership/freeTrialDurationDays`]: days})
}

export const followInvites: FollowUp = ({database}, paths) => {
  const groups = new Set<string>()
  for (const [area, id, inviteId] of paths) {
    if (area === 'invites' && id === 'personal' && inviteId) addTrial(database, inviteId)
    if (id && (area === 'communityRoles' || area === 'communityRoleMembers')) groups.add(id)
  }
  for (const groupId of groups) removeIdleRoleInvites(database, groupId)
}
