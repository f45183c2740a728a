import type {Database, Path} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'
import {readPermissions} from '../records/membership.ts'
import type {World} from '../World.ts'
import {notifyPeople} from './notifyPeople.ts'
import type {News} from './notifyPeople.ts'

/** What leaders have tied to a group outlasts their lead: those who lead it then have to know. */

const areasOfLead = new Set(['communityMembers', 'communityRoleMembers', 'communityRoles'])

const isAboutLead = ([area = '', , field]: Path) =>
  areasOfLead.has(area) || (area === 'communityProfiles' && field === 'leadUserIds')

/** The groups in which a change may have ended somebody's lead, or begun it. */
export const groupsWithNewLeads = (paths: readonly Path[]) =>
  new Set(paths.flatMap(path => (isAboutLead(path) && path[1]) || []))

export const hasStoppedLeading = ({accounts, database}: World, groupId: string, userId: string) =>
  accounts.get(userId)?.claims.admin !== true && !readPermissions(database, groupId, userId).admin

export const listOtherLeaders = (database: Database, groupId: string, formerId: string) =>
  Object.keys(database.read<object>(`communityProfiles/${groupId}/leadUserIds`) ?? {}).filter(
    userId => userId !== formerId,
  )

export function notifyLeaders(
  world: World,
  groupId: string,
  news: Pick<News, 'body' | 'deepLink' | 'inboxId' | 'userIds'>,
) {
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    ...news,
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    notificationType: 'Generic_Informational',
    title: communityName,
  })
}
