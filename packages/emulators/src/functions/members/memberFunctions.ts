import {conflictError} from '../../threeWayMerge.ts'
import {restoreLastLeaderTopics} from '../../chat/lastLeaderTopics.ts'
import {isRecord} from '../../checks.ts'
import type {Database} from '../../database/Database.ts'
import {FunctionError} from '../../FunctionError.ts'
import {
  findInvite,
  findInvitedRole,
  requireActiveGroup,
  requireCanJoin,
  requireNotBanned,
} from '../../invites/joinRules.ts'
import {recordInviter, readInvite} from '../../invites/inviteRecords.ts'
import {notifyOfKeptPlaces} from '../../payments/events/notifyOfKeptPlaces.ts'
import {
  removeMemberAndNotify,
  notifyOfApproval,
  notifyOfRequest,
} from '../../notifications/notifyOfMembers.ts'
import {findTrialEnd} from '../../payments/freeTrial.ts'
import {storeInvitedPlan} from '../../payments/invitedPlans.ts'
import {
  buildInvitedRoleChange,
  joinGroupWithPlan,
  isLive,
  readSubscription,
} from '../../payments/memberships.ts'
import {readPaymentSettings} from '../../payments/paymentRecords.ts'
import {canReviewJoinRequests} from '../../records/admission.ts'
import {setLeader} from '../../records/groupMembers.ts'
import {findMember, hasRole, isLeader} from '../../records/membership.ts'
import {isWithinSizeLimit, readSettings} from '../../records/people.ts'
import {listRequestedFields} from '../../records/privateAnswers.ts'
import {canReactivateGroup} from '../../records/inactiveGroups.ts'
import {enforceLimit, readId, readNumber, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireGroup} from '../groups/requireGroup.ts'

/** The same limit as in the app's text fields. */
const maxAnswerLength = 10_000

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

type Answer = [place: string, text: string | null]

/** Reads the answers in the payload, by their path in the record. Omitted ones stay unchanged. */
function readAnswers(responses: Payload) {
  const text = (field: string) => readText(responses, field).trim()
  const answers = answerFields
    .filter(field => field in responses)
    .map((field): Answer => [field, text(field) || null])
  if ('birthYear' in responses) {
    const [year, month, day] = [text('birthYear'), text('birthMonth'), text('birthDay')]
    const isWhole = year && month && day
    const date = isWhole ? `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}` : null
    answers.push(['birthDate', date])
  }
  const customResponses = isRecord(responses.customResponses) ? responses.customResponses : {}
  for (const id of Object.keys(customResponses)) {
    answers.push([`customResponses/${readId({id}, 'id')}`, readText(customResponses, id).trim()])
  }
  return answers
}

/** If the group requires a paid membership, users without an invitation need a free trial to join. */
function requireNoPaymentDue(database: Database, groupId: string, userId: string) {
  const {active, membershipType} = readPaymentSettings(database, groupId)
  if (!active || membershipType !== 'required' || findMember(database, groupId, userId)) return
  if (isLive(readSubscription(database, groupId, userId))) return
  if (findTrialEnd(database, groupId, userId) <= Date.now()) {
    throw new FunctionError('failed-precondition', 'The group requires a paid membership')
  }
}

/** A member who opens an invitation to a role gets an error if a leader has taken this role from them. */
function rejectRemovedRole(
  payload: Payload,
  {world: {database}}: Call,
  groupId: string,
  userId: string,
) {
  if (!payload.inviteId || !findMember(database, groupId, userId)) return
  const {communityId, roleId, type} = readInvite(database, readId(payload, 'inviteId')) ?? {}
  if (type !== 'role' || !roleId || communityId !== groupId) return
  if (hasRole(database, groupId, roleId, userId)) return
  const reason = {reason: 'role-taken'}
  throw new FunctionError(
    'failed-precondition',
    'A leader has removed this role from the user',
    reason,
  )
}

/** Stores the plan that an invitation includes, and who sent it. */
function recordInviteUse(payload: Payload, {world: {database}}: Call, userId: string) {
  if (!payload.inviteId) return
  const inviteId = readId(payload, 'inviteId')
  storeInvitedPlan(database, userId, inviteId)
  recordInviter(database, userId, inviteId)
}

export const memberFunctions = {
  'members-approveCommunityProspect': (payload, call) => {
    const person = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const userId = readId(payload, 'prospectUserId')
    const {database} = call.world
    if (!canReviewJoinRequests(database, groupId, person)) {
      throw new FunctionError('permission-denied', 'Only for leaders and group reps')
    }
    requireNotBanned(call, groupId, userId)
    const request = database.read<{status?: string}>(`communityProspects/${groupId}/${userId}`)
    if (request?.status !== 'pending') {
      throw new FunctionError('failed-precondition', 'This user has no open request')
    }
    joinGroupWithPlan(database, groupId, userId)
    database.write({[`userSettings/${userId}/newGroupIds/${groupId}`]: true})
    notifyOfApproval(call.world, groupId, userId)
    return null
  },

  'members-joinCommunity': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId, profile} = requireGroup(payload, call)
    const {database} = call.world
    if (canReactivateGroup(database, groupId, userId)) {
      const changes = {[`inbox/notifications/${userId}/resting_${groupId}`]: null}
      joinGroupWithPlan(database, groupId, userId, {changes, skipsOnboarding: true})
      setLeader(database, groupId, userId)
      restoreLastLeaderTopics(database, groupId, userId)
      return {member: {...findMember(database, groupId, userId), id: userId}}
    }
    const invite = findInvite(payload, call, groupId, userId)
    requireCanJoin(call, {groupId, invite, profile, userId})
    const role = findInvitedRole(call, groupId, userId, invite)
    if (!role) rejectRemovedRole(payload, call, groupId, userId)
    // Invited users join first, and choose a plan afterwards.
    if (!invite) requireNoPaymentDue(database, groupId, userId)
    const changes = buildInvitedRoleChange(groupId, userId, role?.id)
    recordInviteUse(payload, call, userId)
    const member = joinGroupWithPlan(database, groupId, userId, {changes})
    return {member: {...member, id: userId}}
  },

  'members-requestToJoin': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    if (findMember(database, groupId, userId)) {
      throw new FunctionError('already-exists', 'Already a member')
    }
    requireActiveGroup(call, groupId)
    enforceLimit(call, 'requestsToOneGroup', {key: `${userId} ${groupId}`})
    recordInviteUse(payload, call, userId)
    const request = `communityProspects/${groupId}/${userId}`
    const isPending = database.read<{status?: string}>(request)?.status === 'pending'
    database.write({
      [request]: {
        creationTimestamp: {'.sv': 'timestamp'},
        prospectiveUserId: userId,
        status: 'pending',
      },
      [`userSettings/${userId}/prospectiveCommunities/${groupId}`]: true,
    })
    if (!isPending) {
      const isInboxOnly = !call.world.rateLimiter.consume('joinRequests', groupId)
      notifyOfRequest(call.world, groupId, userId, {isInboxOnly})
    }
    return null
  },

  'members-savePrivateInfo': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const responses = isRecord(payload.responses) ? payload.responses : {}
    // The form also sends values that the group doesn't ask for, such as the account's phone number.
    const requestedFields = listRequestedFields(database, groupId)
    const answers = readAnswers(responses).filter(([path]) => requestedFields.has(path))
    if (answers.some(([, answer]) => answer && answer.length > maxAnswerLength)) {
      throw new FunctionError('invalid-argument', 'An answer is too long')
    }
    const infoPath = `communityMemberPrivateInfo/${groupId}/${userId}`
    const existingAnswers = Object.entries(database.read<object>(infoPath) ?? {})
    if (!isWithinSizeLimit([...existingAnswers, ...answers])) {
      throw new FunctionError('invalid-argument', 'There are too many answers')
    }
    const email = readText(responses, 'email').trim()
    const knownEmail = readSettings(database, userId).email
    database.write({
      ...Object.fromEntries(answers.map(([path, answer]) => [`${infoPath}/${path}`, answer])),
      ...(!knownEmail && email && {[`userSettings/${userId}/email`]: email}),
    })
    return null
  },
} satisfies Callables

export const memberRemoveTypes = {
  communityMember: (payload, call) => {
    const person = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const userId = 'memberUserId' in payload ? readId(payload, 'memberUserId') : person.userId
    if (userId !== person.userId && !isLeader(database, groupId, person)) {
      throw new FunctionError('permission-denied', 'Only for leaders of the group')
    }
    // Conflict: the member has left and joined again since the caller loaded them.
    const member = findMember(database, groupId, userId)
    const joinedAt = isRecord(call.baseValues) ? readNumber(call.baseValues, 'joinTimestamp') : 0
    if (member && joinedAt > 0 && joinedAt !== member.joinTimestamp) throw conflictError()
    // If the member has already left, this is a repeated call after a lost response.
    const hasLeft = removeMemberAndNotify(call.world, groupId, userId, {
      isRemoved: userId !== person.userId,
    })
    if (hasLeft) notifyOfKeptPlaces(call.world, groupId, userId)
    return null
  },
} satisfies Callables
