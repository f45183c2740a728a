import type {MemberPrivateInfo} from '../../../components/src/model/account/privateInfo/privateInfoRecords.ts'
import type {NewMemberSettings} from '../../../components/src/model/groups/profile/communityProfileRecord.ts'
import type {Database, Path} from '../database/Database.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {readSettings} from './people.ts'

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

/** Fields that the group asks new members for. The e-mail address is always one of them. */
export function listRequestedFields(database: Database, groupId: string): ReadonlySet<string> {
  const settings =
    database.read<NewMemberSettings>(`communityProfiles/${groupId}/newMemberSettings`) ?? {}
  const questions = (Object.keys(fieldsOf) as Question[]).filter(question => settings[question])
  return new Set([
    'email',
    ...questions.flatMap(question => fieldsOf[question]),
    ...Object.keys(settings.customQuestions ?? {}).map(id => `customResponses/${id}`),
  ])
}

type Answers = Record<string, MemberPrivateInfo>

const answersPath = (groupId: string) => `communityMemberPrivateInfo/${groupId}`
/** Answers to standard questions that are switched off. Only the member can read them. */
const hiddenAnswersPath = (groupId: string) => `communityMemberHiddenInfo/${groupId}`

/** Hides members' answers from leaders while a question is switched off, and restores them afterwards. */
function moveStandardAnswers(database: Database, groupId: string) {
  const requestedFields = listRequestedFields(database, groupId)
  const standardFields = Object.values(fieldsOf).flat()
  const move = (from: string, to: string, isMoved: (field: string) => boolean) =>
    Object.entries(database.read<Answers>(from) ?? {}).flatMap(([userId, answers]) =>
      standardFields
        .filter(field => field in answers && isMoved(field))
        .flatMap(field => [
          [`${from}/${userId}/${field}`, null],
          [`${to}/${userId}/${field}`, answers[field]],
        ]),
    )
  const [shown, hidden] = [answersPath(groupId), hiddenAnswersPath(groupId)]
  const changes = [
    ...move(shown, hidden, field => !requestedFields.has(field)),
    ...move(hidden, shown, field => requestedFields.has(field)),
  ]
  if (changes.length > 0) database.write(Object.fromEntries(changes))
}

/** Deletes all answers to deleted custom questions. */
function deleteCustomAnswers(database: Database, groupId: string) {
  const path = answersPath(groupId)
  const requestedFields = listRequestedFields(database, groupId)
  const deleted = Object.entries(database.read<Answers>(path) ?? {}).flatMap(
    ([userId, {customResponses = {}}]) =>
      Object.keys(customResponses)
        .map(id => `customResponses/${id}`)
        .filter(place => !requestedFields.has(place))
        .map(place => [`${path}/${userId}/${place}`, null]),
  )
  if (deleted.length > 0) database.write(Object.fromEntries(deleted))
}

/** Migration: earlier versions showed leaders answers to questions that the group doesn't ask. */
export function hideUnaskedAnswers({database}: World) {
  const groups = database.read<object>('communityMemberPrivateInfo') ?? {}
  for (const groupId of Object.keys(groups)) moveStandardAnswers(database, groupId)
}

export const isMemberOrProspect = (database: Database, groupId: string, userId: string) =>
  ['communityMembers', 'communityProspects'].some(
    list => database.read(`${list}/${groupId}/${userId}`) !== null,
  )

const isAboutQuestions = ([area, , field]: Path) =>
  area === 'communityProfiles' && field === 'newMemberSettings'

/** Updates members' answers when the group's questions change, and deletes those of former members. */
export const onPrivateInfoChanged: DatabaseTrigger = ({database}, paths) => {
  for (const [area, groupId, userId] of paths) {
    const isEntry = area === 'communityMembers' || area === 'communityProspects'
    if (!isEntry || !groupId || !userId || isMemberOrProspect(database, groupId, userId)) continue
    const stored = [answersPath(groupId), hiddenAnswersPath(groupId)]
      .map(path => `${path}/${userId}`)
      .filter(path => database.read(path) !== null)
    if (stored.length > 0) database.write(Object.fromEntries(stored.map(path => [path, null])))
  }
  const changed = new Set(paths.filter(isAboutQuestions).flatMap(([, groupId]) => groupId ?? []))
  for (const groupId of changed) {
    moveStandardAnswers(database, groupId)
    deleteCustomAnswers(database, groupId)
  }
}

/**
 * Returns the address that the member gave to the leaders, or else their account's. The app doesn't ask members
 * for an address if their account has one. `isConfirmed` leaves out accounts' unconfirmed addresses.
 */
export function findEmailForLeaders(
  {accounts, database}: World,
  groupId: string,
  userId: string,
  {isConfirmed = false} = {},
): string | undefined {
  if (!isMemberOrProspect(database, groupId, userId)) return undefined
  const answeredEmail = database.read<string>(`${answersPath(groupId)}/${userId}/email`)
  if (answeredEmail) return answeredEmail
  const {email} = readSettings(database, userId)
  return email && (!isConfirmed || accounts.hasConfirmed(userId, email)) ? email : undefined
}
