import {greetsNewMembers} from '../../../components/src/model/groups/welcome/welcomeMessage.ts'
import type {Database} from '../database/Database.ts'

/**
 * Shows the group's greeting to a user who joined it by registering for an event. They skip the rest of the
 * onboarding, since the registration has asked the same questions.
 */
export function scheduleGreeting(database: Database, groupId: string, userId: string) {
  if (!greetsNewMembers(database.read(`welcomeMessages/${groupId}`))) return
  const mark = `userSettings/${userId}/groupSettings/${groupId}/onboardingRequired`
  database.write({[mark]: 'greeting'})
}
