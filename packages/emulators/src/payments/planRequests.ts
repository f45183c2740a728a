import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../database/Database.ts'
import {hasNoPushes, notifyPeople, shorten} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import {findMember, isBanned} from '../records/membership.ts'
import {displayName, readSettings} from '../records/people.ts'
import type {World} from '../World.ts'
import {
  buildPlanRequestRemoval,
  isLive,
  lockInitiationFee,
  planRequestPath,
  readInitiationFee,
  readPlan,
  readSubscription,
  toMembershipStatus,
  buildSubscriptionChanges,
  subscriptionsPath,
} from './memberships.ts'

const inboxIdOf = (groupId: string, userId: string) => `planRequest_${groupId}_${userId}`

/** Removes an answered or withdrawn request from the Activity of the group's leaders. */
function removeRequestItems(database: Database, groupId: string, userId: string) {
  const paths = Object.keys(readGroup(database, groupId)?.leadUserIds ?? {})
    .map(leaderId => `inbox/notifications/${leaderId}/${inboxIdOf(groupId, userId)}`)
    .filter(path => database.read(path) !== null)
  if (paths.length > 0) database.write(Object.fromEntries(paths.map(path => [path, null])))
}

/** Closes a request for a plan that a leader has declined, and notifies the user who made it. */
export function declinePlanRequest(world: World, groupId: string, userId: string) {
  const {database} = world
  const planId = database.read<string>(planRequestPath(groupId, userId))
  database.write(buildPlanRequestRemoval(groupId, userId))
  // A repeated call after a lost response.
  if (!planId) return
  const {communityName = '', iconUrl} = readGroup(database, groupId) ?? {}
  const planName = shorten(readPlan(database, groupId, planId)?.name ?? '', 80)
  notifyPeople(world, {
    body: [
      `Your request for the membership plan “${planName}” was declined.`,
      `メンバーシッププラン「${planName}」への加入リクエストは承認されませんでした。`,
    ],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: findMember(database, groupId, userId)
      ? ZorviLinks.MyAccount_GroupSettings_Membership(groupId)
      : ZorviLinks.GroupPage(groupId),
    inboxId: `request_${groupId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    isMailedTo: hasNoPushes(world),
    notificationType: 'Generic_Informational',
    title: communityName,
    userIds: [userId],
  })
}

/** The plans that users have requested, by user id. */
export const readPlanRequests = (database: Database, groupId: string) =>
  database.read<Record<string, string>>(`${subscriptionsPath}/membershipPlanRequests/${groupId}`) ??
  {}

export type RequestRecipients = {isInboxOnly?: boolean; userIds?: readonly string[]}

export function notifyOfPlanRequest(
  world: World,
  groupId: string,
  userId: string,
  {isInboxOnly, userIds}: RequestRecipients = {},
) {
  const {database} = world
  const {communityName = '', leadUserIds = {}} = readGroup(database, groupId) ?? {}
  const planId = database.read<string>(planRequestPath(groupId, userId)) ?? ''
  const planName = readPlan(database, groupId, planId)?.name ?? ''
  notifyPeople(world, {
    body: [
      `Asks for the membership plan “${planName}”.`,
      `メンバーシッププラン「${planName}」への加入をリクエストしています。`,
    ],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.Members_Profile(groupId, userId),
    inboxId: inboxIdOf(groupId, userId),
    inboxPicture: {userId},
    isInboxOnly,
    isMailedTo: hasNoPushes(world),
    mailDetails: () => [communityName],
    notificationType: 'Prospect_NewPending',
    senderId: userId,
    title: displayName(readSettings(database, userId)),
    userIds: userIds ?? Object.keys(leadUserIds),
  })
}

/** Notifies the group's leaders of a request for a plan. Users who aren't members also get a join request. */
export function onPlanRequestChanged(world: World, groupId: string, userId: string) {
  const {database} = world
  const planId = database.read<string>(planRequestPath(groupId, userId))
  if (!planId) removeRequestItems(database, groupId, userId)
  if (!planId || isBanned(database, groupId, userId)) return
  const request = `communityProspects/${groupId}/${userId}`
  if (!findMember(database, groupId, userId) && database.read(request) === null) {
    database.write({
      [request]: {creationTimestamp: Date.now(), prospectiveUserId: userId, status: 'pending'},
    })
  }
  const subscription = readSubscription(database, groupId, userId)
  const plan = readPlan(database, groupId, planId)
  if (plan && isLive(subscription)) {
    const fee = readInitiationFee(database, groupId, {plan, subscription})
    const updated = {...subscription, ...lockInitiationFee(subscription, planId, fee)}
    database.write(buildSubscriptionChanges(groupId, userId, updated, toMembershipStatus(updated)))
  }
  // The app writes requests directly, which isn't rate-limited, so the notifications are.
  if (!world.rateLimiter.consume('requestsToOneGroup', `${userId} ${groupId} plan`)) return
  notifyOfPlanRequest(world, groupId, userId)
}
