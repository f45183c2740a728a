import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import {FunctionError} from '../../FunctionError.ts'
import {
  isAdmittedInviter,
  isMembersAddress,
  mailedPath,
  readInvite,
} from '../../invites/inviteRecords.ts'
import {readGroup} from '../../records/groups.ts'
import {enforceLimit, readId, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireLeader} from '../groups/requireGroup.ts'
import {mailInvitation} from './inviteFunctions.ts'

type Invitee = {email?: string; firstName?: string; lastName?: string}

function findInvitee(payload: Payload, call: Call) {
  const inviteId = readId(payload, 'inviteId')
  const invitees = call.world.database.read<Record<string, Record<string, Invitee>>>(
    'invites/communityInvitees',
  )
  const found = Object.entries(invitees ?? {}).find(
    ([, invitesOfGroup]) => invitesOfGroup[inviteId],
  )
  return {found, inviteId}
}

/** The payload contains only the invitation's id. The caller has to lead its group. */
function requireInvitee(payload: Payload, call: Call) {
  const {found, inviteId} = findInvitee(payload, call)
  if (!found) throw new FunctionError('not-found', 'There is no such invite')
  const {groupId} = requireLeader({communityId: found[0]}, call)
  return {groupId, invitee: found[1][inviteId], inviteId}
}

export const inviteeFunctions = {
  'invites-deleteInvite': (payload, call) => {
    // A repeated call after a lost response.
    if (!findInvitee(payload, call).found) return null
    const {groupId, invitee, inviteId} = requireInvitee(payload, call)
    call.world.database.write({
      [`invites/communityInvitees/${groupId}/${inviteId}`]: null,
      [`invites/personal/${inviteId}`]: null,
      // The e-mailed link no longer works, so the address can be invited again at once.
      ...(invitee?.email && {[mailedPath(`g-${groupId}`, invitee.email)]: null}),
    })
    return null
  },

  'invites-resendInvite': (payload, call) => {
    const {groupId, invitee, inviteId} = requireInvitee(payload, call)
    const {world} = call
    const {database} = world
    const email = invitee?.email ?? ''
    const senderId = readInvite(database, inviteId)?.owner?.userId ?? ''
    enforceLimit(call, 'invitationsSentAgain')
    enforceLimit(call, 'mailsOfOneInvitation', {key: inviteId})
    enforceLimit(call, 'invitationsToOneAddress', {key: email})
    // Members don't need another invitation. The response is the same, so that it doesn't reveal whose
    // address it is.
    if (isMembersAddress(world, groupId, email)) return null
    mailInvitation(world, email, {
      name: readGroup(database, groupId)?.communityName ?? '',
      path: ZorviLinks.PersonalInviteScreen(inviteId),
      // The original sender may have left the group or been banned.
      userId: isAdmittedInviter(database, groupId, senderId)
        ? senderId
        : requirePerson(call).userId,
    })
    return null
  },
} satisfies Callables
