import type {Database, Path} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'
import {readPermissions} from '../records/membership.ts'
import type {World} from '../World.ts'
import {hasNoPushes, notifyPeople} from './notifyPeople.ts'
import type {AppNotification} from './notifyPeople.ts'

/**
 * Notifies leaders about things that a former leader set up for the group and that outlast their role, such
 * as its payout account.
 */

const leadershipAreas = new Set(['communityMembers', 'communityRoleMembers', 'communityRoles'])

const affectsLeaders = ([area = '', , field]: Path) =>
  leadershipAreas.has(area) || (area === 'communityProfiles' && field === 'leadUserIds')

/** The groups whose leaders may have changed. */
export const findGroupsWithChangedLeaders = (paths: readonly Path[]) =>
  new Set(paths.flatMap(path => (affectsLeaders(path) && path[1]) || []))

export const hasStoppedLeading = ({accounts, database}: World, groupId: string, userId: string) =>
  accounts.get(userId)?.claims.admin !== true && !readPermissions(database, groupId, userId).admin

export const listOtherLeaders = (database: Database, groupId: string, formerId: string) =>
  Object.keys(database.read<object>(`communityProfiles/${groupId}/leadUserIds`) ?? {}).filter(
    userId => userId !== formerId,
  )

export function notifyLeaders(
  world: World,
  groupId: string,
  notification: Pick<AppNotification, 'body' | 'deepLink' | 'inboxId' | 'userIds'>,
) {
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    ...notification,
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    isMailedTo: hasNoPushes(world),
    isUnlimited: true,
    notificationType: 'Generic_Informational',
    title: communityName,
  })
}
