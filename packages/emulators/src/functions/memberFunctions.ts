import {joinGroup, leaveGroup} from '../records/groups.ts'
import {
  findMember,
  isBanned,
  isLeader,
  isRep,
  readPermissions,
  readRoles,
} from '../records/membership.ts'
import {readSettings} from '../records/people.ts'
import {isRecord, readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {FunctionError} from './FunctionError.ts'
import {requireGroup} from './groupFunctions.ts'

type Invite = {communityId?: string; owner?: {userId?: string}; roleId?: string; type?: string}

/**
 * An invite that opens a closed door: meant for this person or for a role, and made by someone who
 * may still invite. Links that anybody can pass on don't count.
 */
function findInvite(payload: Payload, call: Call, groupId: string, userId: string): Invite | null {
  if (readText(payload, 'inviteId') === '') return null
  const {database} = call.world
  const inviteId = readId(payload, 'inviteId')
  const invite = database.read<Invite>(`invites/personal/${inviteId}`)
  if (invite?.communityId !== groupId || !invite.owner?.userId) return null
  const granted = readPermissions(database, groupId, invite.owner.userId)
  if (!granted.admin && !granted.invitesCreate) return null
  if (invite.type === 'role') return invite
  const isAddressed = database.read(`userSettings/${userId}/personalInviteIds/${inviteId}`) !== null
  return invite.type === 'personal' && isAddressed ? invite : null
}

/** Only an administrator's invite hands out a role, and never that of an administrator. */
function grantInvitedRole(call: Call, groupId: string, userId: string, invite: Invite | null) {
  const {database} = call.world
  const role = readRoles(database, groupId).find(({id}) => id === invite?.roleId)
  const inviterId = invite?.owner?.userId
  if (!role || !inviterId || role.roleType === 'admin' || role.permissions?.admin) return
  if (!readPermissions(database, groupId, inviterId).admin) return
  database.write({[`communityRoleMembers/${groupId}/${role.id}/${userId}`]: true})
}

const requireWelcome = (call: Call, groupId: string, userId: string) => {
  if (isBanned(call.world.database, groupId, userId)) {
    throw new FunctionError('permission-denied', 'This person was banned from the group')
  }
}

const answerFields = [
  'addressCity',
  'addressLine1',
  'addressLine2',
  'addressState',
  'addressZip',
  'email',
  'emergencyContactName',
  'emergencyContactPhoneNumber',
  'emergencyContactRelationship',
  'gender',
  'ghin',
  'phoneNumber',
]

export const memberFunctions: Callables = {
  'members-approveCommunityProspect': (payload, call) => {
    const person = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const userId = readId(payload, 'prospectUserId')
    const {database} = call.world
    if (!isLeader(database, groupId, person) && !isRep(database, groupId, person.userId)) {
      throw new FunctionError('permission-denied', 'Only for those who lead or represent the group')
    }
    requireWelcome(call, groupId, userId)
    const request = database.read<{status?: string}>(`communityProspects/${groupId}/${userId}`)
    if (request?.status !== 'pending') {
      throw new FunctionError('failed-precondition', 'This person has no open request')
    }
    joinGroup(database, groupId, userId)
    database.write({[`userSettings/${userId}/newGroupIds/${groupId}`]: true})
    return null
  },

  'members-joinCommunity': (payload, call) => {
    const {claims, userId} = requirePerson(call)
    const {groupId, profile} = requireGroup(payload, call)
    const {database} = call.world
    if (claims.sb) throw new FunctionError('permission-denied', 'This account can only ask to join')
    requireWelcome(call, groupId, userId)
    const invite = findInvite(payload, call, groupId, userId)
    if (!findMember(database, groupId, userId) && !invite) {
      if (profile.isGroupFull) throw new FunctionError('failed-precondition', 'The group is full')
      if (profile.newMemberApprovalPolicy === 'manual') {
        throw new FunctionError('permission-denied', 'An admin approves each new member')
      }
    }
    const member = joinGroup(database, groupId, userId)
    grantInvitedRole(call, groupId, userId, invite)
    return {member: {...member, id: userId}}
  },

  'members-requestToJoin': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    if (findMember(database, groupId, userId)) {
      throw new FunctionError('already-exists', 'Already a member')
    }
    requireWelcome(call, groupId, userId)
    database.write({
      [`communityProspects/${groupId}/${userId}`]: {
        creationTimestamp: {'.sv': 'timestamp'},
        prospectiveUserId: userId,
        status: 'pending',
      },
      [`userSettings/${userId}/prospectiveCommunities/${groupId}`]: true,
    })
    return null
  },

  'members-savePrivateInfo': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const responses = isRecord(payload.responses) ? payload.responses : {}
    const text = (field: string) => readText(responses, field).trim()
    const [year, month, day] = [text('birthYear'), text('birthMonth'), text('birthDay')]
    const birthDate =
      year && month && day && `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`
    const knownEmail = readSettings(database, userId).email
    database.write({
      [`communityMemberPrivateInfo/${groupId}/${userId}`]: {
        ...Object.fromEntries(answerFields.map(field => [field, text(field) || null])),
        birthDate: birthDate || null,
        customResponses: isRecord(responses.customResponses) ? responses.customResponses : null,
      },
      ...(!knownEmail && text('email') && {[`userSettings/${userId}/email`]: text('email')}),
    })
    return null
  },
}

export const memberRemoveTypes: Callables = {
  communityMember: (payload, call) => {
    const person = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const userId = 'memberUserId' in payload ? readId(payload, 'memberUserId') : person.userId
    if (userId !== person.userId && !isLeader(database, groupId, person)) {
      throw new FunctionError('permission-denied', 'Only for those who lead the group')
    }
    if (!leaveGroup(database, groupId, userId)) {
      throw new FunctionError('not-found', 'Not a member of the group')
    }
    return null
  },
}
