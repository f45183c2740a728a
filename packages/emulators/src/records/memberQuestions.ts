import type {Database, Path} from '../database/Database.ts'
import type {FollowUp} from '../World.ts'

/** What one member answered to the group's icebreakers, by question. */
type Answers = Record<string, {valueString?: string}>
type PrivateInfo = {customResponses?: Record<string, string>}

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

function findLostPrivateAnswers(database: Database, groupId: string) {
  const asked =
    database.read<Record<string, string>>(
      `communityProfiles/${groupId}/newMemberSettings/customQuestions`,
    ) ?? {}
  const told = `communityMemberPrivateInfo/${groupId}`
  return Object.entries(database.read<Record<string, PrivateInfo>>(told) ?? {}).flatMap(
    ([userId, {customResponses = {}}]) =>
      Object.keys(customResponses)
        .filter(questionId => !(questionId in asked))
        .map(questionId => `${told}/${userId}/customResponses/${questionId}`),
  )
}

const isPrivateQuestion = ([area, , field]: Path) =>
  area === 'communityProfiles' && field === 'newMemberSettings'

/** A question that its group no longer asks takes its answers along. */
export const followMemberQuestions: FollowUp = ({database}, paths) => {
  const isAboutAnswers = (path: Path) => {
    const [area] = path
    const hasLeft = area === 'communityMembers' && path.length === 3 && database.get(path) === null
    return area === 'memberFieldResponses' || area === 'memberFieldSpecs' || hasLeft
  }
  const groupsOf = (isMeant: (path: Path) => boolean) => [
    ...new Set(paths.filter(isMeant).flatMap(([, groupId]) => groupId ?? [])),
  ]
  const lost = [
    ...groupsOf(isAboutAnswers).flatMap(groupId => findLostAnswers(database, groupId)),
    ...groupsOf(isPrivateQuestion).flatMap(groupId => findLostPrivateAnswers(database, groupId)),
  ]
  if (lost.length > 0) database.write(Object.fromEntries(lost.map(path => [path, null])))
}
