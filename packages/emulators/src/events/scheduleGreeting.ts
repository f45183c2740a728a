import {greetsNewMembers} from '../../../components/src/model/groups/welcome/welcomeMessage.ts'
import type {Database} from '../database/Database.ts'

/** Whom a registration brings into a group it has asked all there is to ask: what is left is the greeting. */
export function scheduleGreeting(database: Database, groupId: string, userId: string) {
  if (!greetsNewMembers(database.read(`welcomeMessages/${groupId}`))) return
  const mark = `userSettings/${userId}/groupSettings/${groupId}/onboardingRequired`
  database.write({[mark]: 'greeting'})
}
