import type {MemberPrivateInfo} from '../../../components/src/model/account/privateInfo/privateInfoRecords.ts'
import type {NewMemberSettings} from '../../../components/src/model/groups/profile/communityProfileRecord.ts'
import type {Database, Path} from '../database/Database.ts'
import type {FollowUp, World} from '../World.ts'

type Question = Exclude<keyof NewMemberSettings, 'customQuestions'>

const fieldsOf: Record<Question, readonly (keyof MemberPrivateInfo)[]> = {
  birthDate: ['birthDate'],
  emergencyContact: [
    'emergencyContactName',
    'emergencyContactPhoneNumber',
    'emergencyContactRelationship',
  ],
  gender: ['gender'],
  ghin: ['ghin'],
  mailingAddress: ['addressCity', 'addressLine1', 'addressLine2', 'addressState', 'addressZip'],
  phoneNumber: ['phoneNumber'],
}

/** The places in a member's record that the group asks to be filled; it always asks for an address for mail. */
export function listAskedPlaces(database: Database, groupId: string): ReadonlySet<string> {
  const asked =
    database.read<NewMemberSettings>(`communityProfiles/${groupId}/newMemberSettings`) ?? {}
  const questions = (Object.keys(fieldsOf) as Question[]).filter(question => asked[question])
  return new Set([
    'email',
    ...questions.flatMap(question => fieldsOf[question]),
    ...Object.keys(asked.customQuestions ?? {}).map(id => `customResponses/${id}`),
  ])
}

/** Leaders keep no answer that their group doesn't ask for. */
function forgetUnasked(database: Database, groupId: string) {
  const told = `communityMemberPrivateInfo/${groupId}`
  const asked = listAskedPlaces(database, groupId)
  const lost = Object.entries(database.read<Record<string, MemberPrivateInfo>>(told) ?? {}).flatMap(
    ([userId, {customResponses = {}, ...answers}]) =>
      [...Object.keys(answers), ...Object.keys(customResponses).map(id => `customResponses/${id}`)]
        .filter(place => !asked.has(place))
        .map(place => [`${told}/${userId}/${place}`, null]),
  )
  if (lost.length > 0) database.write(Object.fromEntries(lost))
}

/** Phones send all that their form knows: earlier versions kept it. */
export function forgetUnaskedAnswers({database}: World) {
  const groups = database.read<object>('communityMemberPrivateInfo') ?? {}
  for (const groupId of Object.keys(groups)) forgetUnasked(database, groupId)
}

const isAboutQuestions = ([area, , field]: Path) =>
  area === 'communityProfiles' && field === 'newMemberSettings'

/**
 * A group's leaders keep what somebody told them for as long as the group asks for it, and that person
 * belongs to it, or asks to.
 */
export const followPrivateAnswers: FollowUp = ({database}, paths) => {
  for (const [area, groupId, userId] of paths) {
    const isEntry = area === 'communityMembers' || area === 'communityProspects'
    if (!isEntry || !groupId || !userId) continue
    const answers = `communityMemberPrivateInfo/${groupId}/${userId}`
    const isKnown = ['communityMembers', 'communityProspects'].some(
      list => database.read(`${list}/${groupId}/${userId}`) !== null,
    )
    if (!isKnown && database.read(answers) !== null) database.write({[answers]: null})
  }
  const changed = new Set(paths.filter(isAboutQuestions).flatMap(([, groupId]) => groupId ?? []))
  for (const groupId of changed) forgetUnasked(database, groupId)
}
