import type {Database, Path} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'

/** A member's answers to the group's icebreaker questions, by question. */
type Answers = Record<string, {valueString?: string}>

const answersPath = (groupId: string) => `memberFieldResponses/${groupId}`

export const hasAnswers = (database: Database, groupId: string, questionId: string) =>
  Object.values(database.read<Record<string, Answers>>(answersPath(groupId)) ?? {}).some(
    answers => answers[questionId],
  )

/** Answers are deleted if they are empty, if the question was deleted, or if the member has left. */
function findObsoleteAnswers(database: Database, groupId: string) {
  const members = database.read<Record<string, Answers>>(answersPath(groupId)) ?? {}
  return Object.entries(members).flatMap(([userId, answers]) => {
    const memberPath = `${answersPath(groupId)}/${userId}`
    if (database.read(`communityMembers/${groupId}/${userId}`) === null) return [memberPath]
    return Object.entries(answers)
      .filter(
        ([questionId, {valueString}]) =>
          !valueString || database.read(`memberFieldSpecs/${groupId}/${questionId}/deleted`),
      )
      .map(([questionId]) => `${memberPath}/${questionId}`)
  })
}

/** Deletes obsolete answers after changes to questions, answers or members. */
export const onMemberQuestionsChanged: DatabaseTrigger = ({database}, paths) => {
  const isAboutAnswers = (path: Path) => {
    const [area] = path
    const hasLeft = area === 'communityMembers' && path.length === 3 && database.get(path) === null
    return area === 'memberFieldResponses' || area === 'memberFieldSpecs' || hasLeft
  }
  const groupIds = new Set(paths.filter(isAboutAnswers).flatMap(([, groupId]) => groupId ?? []))
  const obsolete = [...groupIds].flatMap(groupId => findObsoleteAnswers(database, groupId))
  if (obsolete.length > 0) database.write(Object.fromEntries(obsolete.map(path => [path, null])))
}
