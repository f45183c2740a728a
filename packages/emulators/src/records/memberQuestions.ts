import type {Database, Path} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'

/** What one member answered to the group's icebreakers, by question. */
type Answers = Record<string, {valueString?: string}>

const answersPath = (groupId: string) => `memberFieldResponses/${groupId}`

export const hasAnswers = (database: Database, groupId: string, questionId: string) =>
  Object.values(database.read<Record<string, Answers>>(answersPath(groupId)) ?? {}).some(
    answers => answers[questionId],
  )

/** Answers stay as long as their question, their text and the membership of who gave them. */
function findLostAnswers(database: Database, groupId: string) {
  const members = database.read<Record<string, Answers>>(answersPath(groupId)) ?? {}
  return Object.entries(members).flatMap(([userId, answers]) => {
    const own = `${answersPath(groupId)}/${userId}`
    if (database.read(`communityMembers/${groupId}/${userId}`) === null) return [own]
    return Object.entries(answers)
      .filter(
        ([questionId, {valueString}]) =>
          !valueString || database.read(`memberFieldSpecs/${groupId}/${questionId}/deleted`),
      )
      .map(([questionId]) => `${own}/${questionId}`)
  })
}

/** A question that its group no longer asks takes its answers along. */
export const onMemberQuestionsChanged: DatabaseTrigger = ({database}, paths) => {
  const isAboutAnswers = (path: Path) => {
    const [area] = path
    const hasLeft = area === 'communityMembers' && path.length === 3 && database.get(path) === null
    return area === 'memberFieldResponses' || area === 'memberFieldSpecs' || hasLeft
  }
  const groupIds = new Set(paths.filter(isAboutAnswers).flatMap(([, groupId]) => groupId ?? []))
  const lost = [...groupIds].flatMap(groupId => findLostAnswers(database, groupId))
  if (lost.length > 0) database.write(Object.fromEntries(lost.map(path => [path, null])))
}
