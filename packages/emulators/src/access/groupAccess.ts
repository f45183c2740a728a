import {isRecord, isText} from '../checks.ts'
import {isAdmitted} from '../records/admission.ts'
import {isProfileChange} from '../records/groups.ts'
import {isOfPerson} from '../records/people.ts'
import {hasAnswers} from '../records/memberQuestions.ts'
import {readPermissions} from '../records/membership.ts'
import {isMemberOrProspect} from '../records/privateAnswers.ts'
import {
  anyone,
  anyMember,
  both,
  clearing,
  either,
  greeter,
  leader,
  member,
  nobody,
  ofShownMember,
  plainRecord,
  reservedLink,
  self,
  text,
  written,
  type AccessRule,
  type Condition,
} from './conditions.ts'

/** An answer to one question is none to another: the text that members answered stays. */
const ofUnansweredQuestion: Condition = ({group, ids: {question = ''}, value, world: {database}}) =>
  (isRecord(value) &&
    value.prompt === database.read(`memberFieldSpecs/${group}/${question}/prompt`)) ||
  !hasAnswers(database, group, question)

/** Whoever fills in a request and never sends it has told the group's leaders nothing. */
const ofWhoeverAsks: Condition = ({group, user, world: {database}}) =>
  isMemberOrProspect(database, group, user)

const checkInReader: Condition = ({group, person, world}) =>
  person !== null &&
  isAdmitted(world.database, group, person.userId) &&
  readPermissions(world.database, group, person.userId).checkInsRead === true

const isAnswer = (value: unknown) => isRecord(value) && typeof value.valueString === 'string'
const answers = written(
  value =>
    value === null ||
    (isRecord(value) && Object.values(value).every(isAnswer) && isOfPerson(value)),
)

/** Another leader may have taken the account away: then nobody is passed on to its lists. */
const ofConnectedAccount: Condition = ({group, value, world: {database}}) =>
  value === null || Boolean(database.read(`communityAdmin/${group}/mailchimp/apiKey`))

/** Newcomers read it on their way in: what is no text would stop them there. */
const welcomeWords = written(
  value => !isRecord(value) || value.message === undefined || isText(value.message),
)

const ofEditableField: Condition = ({ids: {field = ''}, value}) => isProfileChange(field, value)
const groupName = written(value => isProfileChange('communityName', value))

export const groupAccess: readonly AccessRule[] = [
  ['communityProfiles/$group', anyone, nobody],
  ['communityProfiles/$group/$field', anyone, both(leader, ofEditableField)],
  ['communityProfiles/$group/vanityUrl', anyone, both(leader, reservedLink)],
  ['communitySearchIndex', anyone, nobody],
  ['communities/$group', member, nobody],
  ['communities/$group/name', member, both(leader, groupName)],
  ['communities/$group/settings', member, both(leader, plainRecord)],
  ['communityMembers/$group/$user', either(self, leader, both(member, ofShownMember)), nobody],
  ['communityActiveMembers/$group', member, nobody],
  ['communityMemberMetrics/$group', either(leader, checkInReader), nobody],
  ['communityMemberMetrics/$group/$user', self, nobody],
  ['communityHiddenMembers|communityAlumni/$group', leader, nobody],
  ['communityProspects/$group', greeter, nobody],
  ['communityProspects/$group/$user', greeter, both(greeter, clearing)],
  ['invites/communityInvitees/$group', leader, nobody],
  ['communityMemberPrivateInfo/$group/$user', either(self, both(leader, ofWhoeverAsks)), nobody],
  ['communityMemberHiddenInfo/$group/$user', self, nobody],
  ['communityBadges|eventCollabSettings/$group', member, nobody],
  ['deletions/communityScoped/$group', member, nobody],
  ['memberFieldSpecs/$group', either(member, anyMember), nobody],
  ['memberFieldSpecs/$group/$question', member, both(leader, plainRecord, ofUnansweredQuestion)],
  ['memberFieldSpecs/$group/$question/deleted|timestampLastModified', member, leader],
  ['memberFieldResponses/$group', leader, nobody],
  ['memberFieldResponses/$group/$user', either(self, member), both(self, anyMember, answers)],
  ['welcomeMessages/$group', member, both(leader, plainRecord, welcomeWords)],
  ['communityAdmin/$group', leader, nobody],
  ['communityAdmin/$group/mailchimp/apiKey', leader, both(leader, text)],
  ['communityAdmin/$group/mailchimp/syncedAudience', leader, both(leader, ofConnectedAccount)],
  ['communityAdminMetrics/$group', leader, nobody],
]
