/*
 * Sets who may read and change a group's profile, members, questions, answers and admin data. Most
 * writes need a leader plus a condition on the new value, because other devices show these values
 * directly. Membership lists have no write rule that passes, apart from the removal of a join
 * request. Conditions on a value see everything at the rule's path after the write, even if only a
 * part was sent.
 */
import {isRecord, isText} from '../checks.ts'
import {isAdmitted} from '../records/admission.ts'
import {isValidProfileChange} from '../records/groups.ts'
import {isWithinSizeLimit} from '../records/people.ts'
import {hasAnswers} from '../records/memberQuestions.ts'
import {readPermissions} from '../records/membership.ts'
import {isMemberOrProspect} from '../records/privateAnswers.ts'
import {
  anyone,
  anyMember,
  allOf,
  isDeletion,
  anyOf,
  joinRequestReviewer,
  leader,
  member,
  nobody,
  isMemberVisible,
  isFlatRecord,
  isReservedLink,
  self,
  isTextOrNull,
  valueMatches,
  type AccessRule,
  type Condition,
} from './conditions.ts'

/** The text of a question can't change once members have answered it. */
const keepsAnsweredPrompt: Condition = ({group, ids: {question = ''}, value, world: {database}}) =>
  (isRecord(value) &&
    value.prompt === database.read(`memberFieldSpecs/${group}/${question}/prompt`)) ||
  !hasAnswers(database, group, question)

/** Leaders can't read the answers of users who filled in a join request without sending it. */
const isMemberOrApplicant: Condition = ({group, user, world: {database}}) =>
  isMemberOrProspect(database, group, user)

/**
 * Leaders don't depend on this permission, since the rule that uses it accepts them separately.
 */
const checkInReader: Condition = ({group, person, world}) =>
  person !== null &&
  isAdmitted(world.database, group, person.userId) &&
  readPermissions(world.database, group, person.userId).checkInsRead === true

/**
 * Other fields of an answer aren't checked.
 */
const isAnswer = (value: unknown) => isRecord(value) && typeof value.valueString === 'string'
/**
 * The rule ends at the user, so changing one answer checks all of that user's answers in the group
 * together, and the size limit applies to their sum. Null removes them all.
 */
const areValidAnswers = valueMatches(
  value =>
    value === null ||
    (isRecord(value) && Object.values(value).every(isAnswer) && isWithinSizeLimit(value)),
)

/** Another leader may have disconnected the account in the meantime. */
const isMailchimpConnected: Condition = ({group, value, world: {database}}) =>
  value === null || Boolean(database.read(`communityAdmin/${group}/mailchimp/apiKey`))

/** New members read the message while joining. If it isn't text, the screen crashes. */
const isValidWelcome = valueMatches(
  value => !isRecord(value) || value.message === undefined || isText(value.message),
)

/**
 * A write below a field is judged by the whole field, so a nested change can't get around the
 * check.
 */
const isEditableProfileField: Condition = ({ids: {field = ''}, value}) =>
  isValidProfileChange(field, value)
/**
 * The name is also stored in the profile as communityName, and both places accept the same values.
 */
const isValidGroupName = valueMatches(value => isValidProfileChange('communityName', value))

/**
 * Some paths have a wide and a narrow rule. Members who haven't paid or signed yet can read the
 * whole list of questions through anyMember, because they have to answer them. A leader can't
 * remove an answered question by writing null, as its prompt would be lost, but can still set its
 * "deleted" field through the longer rule.
 */
export const groupAccess: readonly AccessRule[] = [
  ['communityProfiles/$group', anyone, nobody],
  ['communityProfiles/$group/$field', anyone, allOf(leader, isEditableProfileField)],
  ['communityProfiles/$group/vanityUrl', anyone, allOf(leader, isReservedLink)],
  ['communitySearchIndex', anyone, nobody],
  ['communities/$group', member, nobody],
  ['communities/$group/name', member, allOf(leader, isValidGroupName)],
  ['communities/$group/settings', member, allOf(leader, isFlatRecord)],
  ['communityMembers/$group/$user', anyOf(self, leader, allOf(member, isMemberVisible)), nobody],
  ['communityActiveMembers/$group', member, nobody],
  ['communityMemberMetrics/$group', anyOf(leader, checkInReader), nobody],
  ['communityMemberMetrics/$group/$user', self, nobody],
  ['communityHiddenMembers|communityAlumni/$group', leader, nobody],
  ['communityProspects/$group', joinRequestReviewer, nobody],
  ['communityProspects/$group/$user', joinRequestReviewer, allOf(joinRequestReviewer, isDeletion)],
  ['invites/communityInvitees/$group', leader, nobody],
  [
    'communityMemberPrivateInfo/$group/$user',
    anyOf(self, allOf(leader, isMemberOrApplicant)),
    nobody,
  ],
  ['communityMemberHiddenInfo/$group/$user', self, nobody],
  ['communityBadges|eventCollabSettings/$group', member, nobody],
  ['deletions/communityScoped/$group', member, nobody],
  ['memberFieldSpecs/$group', anyOf(member, anyMember), nobody],
  ['memberFieldSpecs/$group/$question', member, allOf(leader, isFlatRecord, keepsAnsweredPrompt)],
  ['memberFieldSpecs/$group/$question/deleted|timestampLastModified', member, leader],
  ['memberFieldResponses/$group', leader, nobody],
  [
    'memberFieldResponses/$group/$user',
    anyOf(self, member),
    allOf(self, anyMember, areValidAnswers),
  ],
  ['welcomeMessages/$group', member, allOf(leader, isFlatRecord, isValidWelcome)],
  ['communityAdmin/$group', leader, nobody],
  ['communityAdmin/$group/mailchimp/apiKey', leader, allOf(leader, isTextOrNull)],
  ['communityAdmin/$group/mailchimp/syncedAudience', leader, allOf(leader, isMailchimpConnected)],
  ['communityAdminMetrics/$group', leader, nobody],
]
