import type {PersonalInvite} from '../../../components/src/model/invites/personalInvite.ts'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {isRecord} from '../checks.ts'
import {readEvent} from '../events/eventRecords.ts'
import {canInvite, canInviteToEvent, readInvite, readInviteStart} from '../invites/inviteRecords.ts'
import {isLeader, readRoles} from '../records/membership.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'
import {anyone, type AccessRule, type Condition} from './conditions.ts'

const mayInviteToGroup = ({database}: World, invite: PersonalInvite, person: Person) => {
  const {communityId = '', deeplink, membership, roleId} = invite
  if (!communityId || deeplink !== ZorviLinks.GroupPage(communityId)) return false
  // The role was deleted, so the link wouldn't grant it.
  if (roleId && !readRoles(database, communityId).some(({id}) => id === roleId)) return false
  return membership || roleId || invite.type === 'role'
    ? isLeader(database, communityId, person)
    : canInvite(database, communityId, person)
}

const mayInviteToEvent = (
  {database}: World,
  {deeplink, eventId = ''}: PersonalInvite,
  {inviteId, person}: {inviteId: string; person: Person},
) => {
  const event = readEvent(database, eventId)
  return (
    event !== null &&
    canInviteToEvent(database, event, person) &&
    deeplink === ZorviLinks.Event_Details(event.communityId, eventId, inviteId)
  )
}

const targetFields = ['communityId', 'eventId', 'roleId'] as const

/**
 * Allows a user's own invitation to a group or event that they may invite to. Only the back end creates
 * personal and e-mail invitations.
 */
const canCreateInvite: Condition = ({ids: {invite: inviteId = ''}, person, value, world}) => {
  if (!person || person.isAnonymous || !isRecord(value)) return false
  const invite = value as PersonalInvite
  const existing = readInvite(world.database, inviteId)
  const isOwn = [invite, existing ?? invite].every(({owner}) => owner?.userId === person.userId)
  // A sent link keeps its target, and a deleted invitation can't be recreated.
  const leadsElsewhere = existing
    ? targetFields.some(field => (existing[field] ?? '') !== (invite[field] ?? ''))
    : readInviteStart(world.database, inviteId) !== undefined
  if (leadsElsewhere) return false
  if (!isOwn || invite.invitee || invite.type === 'personal' || invite.type === 'email')
    return false
  return invite.eventId
    ? !invite.communityId && mayInviteToEvent(world, invite, {inviteId, person})
    : mayInviteToGroup(world, invite, person)
}

export const inviteAccess: readonly AccessRule[] = [
  // Recipients of a link can read its target before they sign in.
  ['invites/personal/$invite', anyone, canCreateInvite],
]
