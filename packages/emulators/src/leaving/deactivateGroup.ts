import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../database/Database.ts'
import {hasEnded, invitedGroupIds, readAllEvents} from '../events/eventRecords.ts'
import {isEventFor} from '../events/eventRights.ts'
import {cancelGroupEvents} from '../events/leaveEvents.ts'
import {saveEvent} from '../events/saveEvent.ts'
import {sendEventNotification} from '../events/notifyOfEvent.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {cancelPurchases} from '../payments/buyMembership.ts'
import {buildPlanRequestRemoval, subscriptionsPath} from '../payments/memberships.ts'
import {cancelOnLeaving} from '../payments/processMemberships.ts'
import {setLeader} from '../records/groupMembers.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import {isGroupInactive, canReactivateGroup, readLastLeader} from '../records/inactiveGroups.ts'
import type {DatabaseTrigger, World} from '../World.ts'

const keysOf = (database: Database, path: string) => Object.keys(database.read<object>(path) ?? {})

function notify(
  world: World,
  groupId: string,
  {
    body,
    inboxId,
    isInboxOnly,
    userIds,
  }: {body: BilingualText; inboxId: string; isInboxOnly?: boolean; userIds: string[]},
) {
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    body,
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.GroupPage(groupId),
    inboxId,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    isInboxOnly,
    notificationType: 'Generic_Informational',
    title: communityName,
    userIds,
  })
}

/** Closes pending join and plan requests, and notifies the people who made them. */
function closeRequests(world: World, groupId: string) {
  const {database} = world
  const lists = ['communityProspects', `${subscriptionsPath}/membershipPlanRequests`]
  const userIds = [...new Set(lists.flatMap(list => keysOf(database, `${list}/${groupId}`)))]
  // Separately, so that the answers that came with each request are deleted too.
  const requests = userIds.map(userId => ({
    ...buildPlanRequestRemoval(groupId, userId),
    [`communityProspects/${groupId}/${userId}`]: null,
  }))
  database.write({
    ...Object.assign({}, ...requests),
    [`${subscriptionsPath}/membershipPlanAssignments/${groupId}`]: null,
  })
  notify(world, groupId, {
    body: [
      'Everybody has left this group. Your request to join has ended.',
      'メンバー全員が退会したため、参加リクエストは終了しました。',
    ],
    inboxId: `request_${groupId}`,
    userIds,
  })
}

/** Deletes emailed invitations, since nobody who sent them is a member any more. */
function deleteMailedInvites(database: Database, groupId: string) {
  const list = `invites/communityInvitees/${groupId}`
  const mailed = keysOf(database, list).map(inviteId => [`invites/personal/${inviteId}`, null])
  database.write({...Object.fromEntries(mailed), [list]: null})
}

/** Removes the group from events that it was invited to host, and notifies the people who invited it. */
function declineCollaborations(world: World, groupId: string) {
  const {database} = world
  const name = readGroup(database, groupId)?.communityName ?? ''
  for (const {event, eventId} of readAllEvents(database)) {
    if (!invitedGroupIds(event).includes(groupId)) continue
    const {[groupId]: invitation, ...collaborators} = event.collaborators ?? {}
    saveEvent(database, eventId, {...event, collaborators})
    const inviterId = invitation?.createdBy
    if (!inviterId || event.canceled || event.isDraft || hasEnded(event)) continue
    sendEventNotification(
      world,
      {...event, eventId},
      {
        body: [
          `${name} can’t hold this event with you: everybody has left it`,
          `「${name}」はメンバー全員が退会したため、このイベントを共同開催できません`,
        ],
        channelId: 'eventsUpdated',
        notificationType: 'Event_Changed',
        userIds: [inviterId].filter(id => isEventFor(database, eventId, event, id)),
      },
    )
  }
}

function closeInactiveGroup(world: World, groupId: string) {
  const {database} = world
  cancelGroupEvents(world, groupId)
  closeRequests(world, groupId)
  deleteMailedInvites(database, groupId)
  declineCollaborations(world, groupId)
  cancelPurchases(database, groupId)
}

export const onLastMemberLeft: DatabaseTrigger = (world, paths) => {
  const {database} = world
  for (const [area, groupId, userId, field] of paths) {
    if (area !== 'communityMembers' || !groupId || !userId || field) continue
    if (findMember(database, groupId, userId) || !isGroupInactive(database, groupId)) continue
    closeInactiveGroup(world, groupId)
    if (!canReactivateGroup(database, groupId, userId)) continue
    // The group no longer appears in searches: this inbox item lets its last leader come back. It is sent
    // without a push, since they were told when leaving that the group sends no more.
    notify(world, groupId, {
      body: [
        'Everybody has left, so the group rests. You can come back and lead it again at any time.',
        'メンバー全員が退会したため、グループは休止中です。いつでも戻って、もう一度管理者になれます。',
      ],
      inboxId: `resting_${groupId}`,
      isInboxOnly: true,
      userIds: [userId],
    })
  }
}

/**
 * Migration: earlier versions let people join groups without a leader. Makes the last leader a leader again
 * if they are still a member, and deactivates the other groups.
 */
export function deactivateLeaderlessGroups(world: World) {
  const {database} = world
  for (const groupId of keysOf(database, 'communities')) {
    if (!isGroupInactive(database, groupId)) continue
    const leaderId = readLastLeader(database, groupId)
    if (findMember(database, groupId, leaderId)) {
      setLeader(database, groupId, leaderId)
      continue
    }
    database.write({[`communitySearchIndex/${groupId}`]: null})
    for (const userId of keysOf(database, `communityMembers/${groupId}`)) {
      cancelOnLeaving(database, groupId, userId)
    }
    closeInactiveGroup(world, groupId)
  }
}
