import type {CommunityProspectRecord} from '../../../components/src/model/groups/communityRecords.ts'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {isReaderOf} from '../chat/chatRights.ts'
import {readMembers} from '../chat/threads.ts'
import type {Thread} from '../chat/threads.ts'
import {DAY} from '../durations.ts'
import {notifyOfOpenCollabRequests} from '../events/notifyOfEvent.ts'
import {notifyOfPlanRequest, readPlanRequests} from '../payments/planRequests.ts'
import type {RequestRecipients} from '../payments/planRequests.ts'
import {hasBlockBetween} from '../records/blocks.ts'
import {leaveGroup} from '../records/groupMembers.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import {nameOf} from '../records/people.ts'
import {isUnpaid, listAdmitted} from '../records/admission.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {hasNoPushes, notifyPeople} from './notifyPeople.ts'

const groupNameOf = ({database}: World, groupId: string) =>
  readGroup(database, groupId)?.communityName ?? ''

const leadersOf = ({database}: World, groupId: string) =>
  Object.keys(database.read<object>(`communityProfiles/${groupId}/leadUserIds`) ?? {})

/** Notifies a group's leaders about a request to join. */
export const notifyOfRequest = (
  world: World,
  groupId: string,
  userId: string,
  {isInboxOnly, userIds = leadersOf(world, groupId)}: RequestRecipients = {},
) =>
  notifyPeople(world, {
    body: [
      `Asks to join ${groupNameOf(world, groupId)}.`,
      `「${groupNameOf(world, groupId)}」への参加をリクエストしています。`,
    ],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.Members_Profile(groupId, userId),
    inboxId: `prospect_${groupId}_${userId}`,
    inboxPicture: {userId},
    isInboxOnly,
    isMailedTo: hasNoPushes(world),
    notificationType: 'Prospect_NewPending',
    senderId: userId,
    title: nameOf(world.database, userId),
    userIds,
  })

/** The members screen lists all requests. More items would hide everything else in the inbox. */
const maxOpenRequests = 20

/**
 * Adds the newest unanswered requests to join or for a plan to the inbox of a group's new leader, without
 * pushes.
 */
export function notifyOfOpenRequests(world: World, groupId: string, leaderId: string) {
  const {database} = world
  const now = Date.now()
  const planRequests = readPlanRequests(database, groupId)
  const joinRequests =
    database.read<Record<string, CommunityProspectRecord>>(`communityProspects/${groupId}`) ?? {}
  // Members who request a plan have no join request.
  const requestedAt = (userId: string) => joinRequests[userId]?.creationTimestamp ?? now
  // If a group rep rejects a join request, the plan request that came with it stays in the database.
  const isOpen = (userId: string) =>
    joinRequests[userId]?.status === 'pending' ||
    (planRequests[userId] && findMember(database, groupId, userId))
  const userIds = Object.keys({...joinRequests, ...planRequests})
    .filter(isOpen)
    .sort((one, other) => requestedAt(one) - requestedAt(other))
  for (const userId of userIds.slice(-maxOpenRequests)) {
    const notify = planRequests[userId] ? notifyOfPlanRequest : notifyOfRequest
    notify(world, groupId, userId, {isInboxOnly: true, userIds: [leaderId]})
  }
}

/**
 * Adds an item to the inboxes of a group's leaders when a member has given feedback. It names nobody, because
 * feedback can be anonymous.
 */
export const notifyOfFeedback = (world: World, groupId: string, userId: string) =>
  notifyPeople(world, {
    body: ['There is new feedback from members.', 'メンバーから新しいフィードバックがあります。'],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.GroupAdmin_ViewFeedback(groupId),
    inboxId: `feedback_${groupId}`,
    inboxPicture: {
      imageAlt: groupNameOf(world, groupId),
      imageUri: readGroup(world.database, groupId)?.iconUrl,
    },
    isInboxOnly: true,
    notificationType: 'Feedback_Submitted',
    title: groupNameOf(world, groupId),
    userIds: leadersOf(world, groupId).filter(id => id !== userId),
  })

/** Notifies a user that their request to join was approved. */
export const notifyOfApproval = (world: World, groupId: string, userId: string) =>
  notifyPeople(world, {
    body: ['Your request was approved. Welcome!', 'リクエストが承認されました。ようこそ！'],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.Members(groupId),
    inboxId: `approved_${groupId}`,
    inboxPicture: {
      imageAlt: groupNameOf(world, groupId),
      imageUri: readGroup(world.database, groupId)?.iconUrl,
    },
    isMailedTo: hasNoPushes(world),
    notificationType: 'Generic_Informational',
    title: groupNameOf(world, groupId),
    userIds: [userId],
  })

/**
 * Removes a member from the group. If that was the last admin, notifies the member who becomes the new one.
 */
export function removeMemberAndNotify(
  world: World,
  groupId: string,
  userId: string,
  {isRemoved = false} = {},
) {
  const left = leaveGroup(world.database, groupId, userId, {isRemoved})
  if (!left) return false
  if (left.successorId) {
    notifyPeople(world, {
      body: [
        'The last admin has left. You lead the group now.',
        '最後の管理者が退会したため、あなたがグループの管理者になりました。',
      ],
      channelId: 'miscellaneousImportant',
      communityId: groupId,
      deepLink: ZorviLinks.GroupAdmin(groupId),
      inboxId: `successor_${groupId}`,
      inboxPicture: {
        imageAlt: groupNameOf(world, groupId),
        imageUri: readGroup(world.database, groupId)?.iconUrl,
      },
      isMailedTo: hasNoPushes(world),
      notificationType: 'Generic_Informational',
      title: groupNameOf(world, groupId),
      userIds: [left.successorId],
    })
    notifyOfOpenCollabRequests(world, groupId, left.successorId)
    notifyOfOpenRequests(world, groupId, left.successorId)
  }
  return true
}

/** Notifies a group's members about a new one, except for the leader who has approved them. */
const notifyOfNewMember = (world: World, groupId: string, userId: string) =>
  notifyPeople(world, {
    body: [
      `Is new in ${groupNameOf(world, groupId)}. Say hello!`,
      `「${groupNameOf(world, groupId)}」の新しいメンバーです。あいさつしてみましょう！`,
    ],
    channelId: 'communityNewMembers',
    communityId: groupId,
    deepLink: ZorviLinks.Members_Profile(groupId, userId),
    inboxId: `member_${groupId}_${userId}`,
    inboxPicture: {userId},
    notificationType: 'Members_NewMember',
    senderId: userId,
    title: nameOf(world.database, userId),
    userIds: listAdmitted(world.database, groupId).filter(
      id => id !== world.journal.userId && !hasBlockBetween(world.database, id, userId),
    ),
  })

/** In milliseconds. Members who joined earlier, such as those of the sample data, are not announced. */
const maxJoinDelay = 10_000

/**
 * Notifies a group about a new member, however they joined. Members who have to pay first are announced once
 * they have paid.
 */
export const onMembersJoined: DatabaseTrigger = (world, paths) => {
  for (const path of paths) {
    const [area, branch = '', list, key, payerId] = path
    const hasJoined = area === 'userSettings' && list === 'communities'
    const hasPaid = area === 'stripe' && list === 'membershipStatus' && payerId
    if (!key || !(hasJoined || hasPaid)) continue
    const [groupId, userId] = hasPaid ? [key, payerId] : [key, branch]
    const joinedAt = findMember(world.database, groupId, userId)?.joinTimestamp ?? 0
    // Members who pay later than a day after joining aren't announced.
    if (Date.now() - joinedAt >= (hasPaid ? DAY : maxJoinDelay)) continue
    if (isUnpaid(world.database, groupId, userId)) continue
    const isAnnounced =
      world.rateLimiter.consume('arrivalsInOnePlace', `${groupId} ${userId}`) &&
      world.rateLimiter.consume('newMembers', groupId)
    if (isAnnounced) notifyOfNewMember(world, groupId, userId)
  }
}

type Topic = {name: string; ownerId: string; threadId: string; userIds: readonly string[]}

/**
 * Notifies a group about a new topic. The people who were added to the topic are notified of its messages
 * instead.
 */
export const notifyOfTopic = (
  world: World,
  groupId: string,
  {name, ownerId, threadId, userIds}: Topic,
) => {
  if (!world.rateLimiter.consume('groupNews', ownerId)) return
  notifyPeople(world, {
    body: [
      `${nameOf(world.database, ownerId)} started a topic in ${groupNameOf(world, groupId)}.`,
      `${nameOf(world.database, ownerId)}さんが「${groupNameOf(world, groupId)}」でトピックを始めました。`,
    ],
    channelId: 'communityNewTopics',
    communityId: groupId,
    deepLink: ZorviLinks.Topics_OneTopic(groupId, threadId),
    inboxId: `thread_${threadId}`,
    inboxPicture: {userId: ownerId},
    notificationType: 'Chat_NewTopic',
    senderId: ownerId,
    title: name,
    userIds: listAdmitted(world.database, groupId).filter(userId => !userIds.includes(userId)),
  })
}

/** Notifies people who were added to a conversation. */
export const notifyAddedParticipants = (
  world: World,
  threadId: string,
  thread: Thread,
  {byUserId, userIds}: {byUserId: string; userIds: readonly string[]},
) => {
  const {chatType, communityId = '', name} = thread
  const author = nameOf(world.database, byUserId)
  notifyPeople(world, {
    body: communityId
      ? [`${author} added you to this topic.`, `${author}さんがあなたをトピックに追加しました。`]
      : [`${author} added you to a chat.`, `${author}さんがあなたをチャットに追加しました。`],
    channelId: communityId ? 'communityNewTopics' : 'chatsNewPrivateMessage',
    communityId: communityId || undefined,
    deepLink: communityId
      ? ZorviLinks.Topics_OneTopic(communityId, threadId)
      : ZorviLinks.DirectChats_Chat(threadId),
    notificationType: communityId ? 'Chat_AddedToCommunityChat' : 'Chat_AddedToPrivateChat',
    senderId: byUserId,
    threadId,
    threadType: chatType,
    title: name || author,
    // At most one notification a day per person, even if they are removed and added again.
    userIds: userIds
      .filter(isReaderOf(world.database, threadId, thread))
      .filter(id => world.rateLimiter.consume('arrivalsInOnePlace', `${threadId} ${id} added`)),
  })
}

const describeJoiners = (name: string, others: number): BilingualText =>
  others === 0
    ? [`${name} joined.`, `${name}さんが参加しました。`]
    : [
        `${name} and ${others} ${others === 1 ? 'other' : 'others'} joined.`,
        `${name}さんほか${others}人が参加しました。`,
      ]

/** Notifies a topic's members about people who joined it, except for the person who added them. */
export function notifyOfJoiners(
  world: World,
  threadId: string,
  thread: Thread,
  {byUserId, userIds}: {byUserId?: string; userIds: readonly string[]},
) {
  const [firstId, ...others] = userIds
  if (firstId === undefined) return
  notifyPeople(world, {
    body: describeJoiners(nameOf(world.database, firstId), others.length),
    channelId: 'chatsNewMembers',
    communityId: thread.communityId,
    deepLink: ZorviLinks.Topics_OneTopic(thread.communityId ?? '', threadId),
    notificationType: 'Chat_MemberJoinedTopic',
    senderId: firstId,
    threadId,
    threadType: thread.chatType,
    title: thread.name ?? '',
    userIds: Object.keys(readMembers(world.database, threadId, thread))
      .filter(id => id !== byUserId && !userIds.includes(id))
      .filter(isReaderOf(world.database, threadId, thread)),
  })
}
