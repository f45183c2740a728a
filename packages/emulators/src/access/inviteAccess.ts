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
  // Its link would give nothing.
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

const target = ['communityId', 'eventId', 'roleId'] as const

/** An invitation of one's own, that leads where one may invite to. Some kinds the back end makes. */
const inviter: Condition = ({ids: {invite: inviteId = ''}, person, value, world}) => {
  if (!person || person.isAnonymous || !isRecord(value)) return false
  const invite = value as PersonalInvite
  const known = readInvite(world.database, inviteId)
  const isOwn = [invite, known ?? invite].every(({owner}) => owner?.userId === person.userId)
  // Whoever got the link was told where it leads: it stays there, and when it is gone, it is gone.
  const leadsElsewhere = known
    ? target.some(field => (known[field] ?? '') !== (invite[field] ?? ''))
    : readInviteStart(world.database, inviteId) !== undefined
  if (leadsElsewhere) return false
  if (!isOwn || invite.invitee || invite.type === 'personal' || invite.type === 'email')
    return false
  return invite.eventId
    ? !invite.communityId && mayInviteToEvent(world, invite, {inviteId, person})
    : mayInviteToGroup(world, invite, person)
}

export const inviteAccess: readonly AccessRule[] = [
  // Whoever has a link may read what it leads to, also before signing in.
  ['invites/personal/$invite', anyone, inviter],
]
