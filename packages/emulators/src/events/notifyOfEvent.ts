import {describePlace} from '../../../components/src/model/events/rules/describePlace.ts'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {NotificationType} from '../../../components/src/model/notifications/NotificationType.ts'
import type {Database} from '../database/Database.ts'
import {removeOutdatedMoves} from '../notifications/inbox.ts'
import {type AppNotification, hasNoPushes, notifyPeople} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import {nameOf} from '../records/people.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'
import {describeForMail, describeForPush} from './describeForMail.ts'
import {
  hasEnded,
  hostIds,
  hostingGroupIds,
  invitedGroupIds,
  isInterested,
  readAllEvents,
  readAttendance,
} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {findGroupForUser, isEventFor, listGroupsNotBanning} from './eventRights.ts'
import {describeMove, hasNewLocation} from './moves.ts'
import {listShownAsWaiting} from './places.ts'

type EventChangeNotification = {
  /** the event before the change */
  before?: EventRecord
  /** Replaced by the new time and place if the event was moved. */
  body: BilingualText
  /** Returns false for users who get another notification instead. */
  includesUser?: (userId: string) => boolean
  /**
   * Users who were reminded of the old time and place, or missed the reminder. They are notified even if the
   * host chose to notify nobody.
   */
  misinformedIds?: ReadonlySet<string>
  /** The event's time or place has changed. */
  isMoved?: boolean
  isNew?: boolean
  senderId: string
  type: NotificationType
}

export const newEventBy = (author: string): BilingualText => [
  `New event by ${author}`,
  `${author}さんの新しいイベント`,
]

/** The event's picture in inbox items. */
export const pictureOfEvent = ({image, name}: EventRecord) => ({imageAlt: name, imageUri: image})

type EventNotification = Omit<
  AppNotification,
  'communityId' | 'deepLink' | 'eventId' | 'inboxId' | 'inboxPicture' | 'mailDetails' | 'title'
> & {
  /** The event before the change. Emails list what has changed. */
  before?: EventRecord
  title?: AppNotification['title']
}

/**
 * Notifies users about an event. If several groups host it, each user is notified as a member of their own
 * group: with its notification settings, its badges and a link into it.
 */
export function sendEventNotification(
  world: World,
  event: EventRecord,
  {
    before,
    pushDetails = userId => describeForPush(world.database, event, userId),
    ...notification
  }: EventNotification,
) {
  const {eventId = '', name = ''} = event
  const groupOf = (userId: string) => findGroupForUser(world.database, event, userId)
  for (const [groupId, userIds] of Map.groupBy(notification.userIds, groupOf)) {
    notifyPeople(world, {
      title: name,
      ...notification,
      communityId: groupId,
      deepLink: ZorviLinks.Event_Details(groupId, eventId),
      eventId,
      inboxId: `event_${eventId}`,
      inboxPicture: pictureOfEvent(event),
      mailDetails: userId => describeForMail(world.database, event, userId, before),
      pushDetails,
      userIds,
    })
  }
}

/**
 * Notifies users about a new or changed event. The host chose the recipients with `mode`: "allMembers" also
 * includes registered users, "rsvpedOnly" only these, and any other value nobody.
 */
export function notifyOfEvent(
  world: World,
  event: EventRecord,
  mode: string,
  {
    before,
    body,
    includesUser = () => true,
    misinformedIds = new Set(),
    isMoved = false,
    isNew = false,
    senderId,
    type,
  }: EventChangeNotification,
) {
  const {database} = world
  const {communityId, eventId = ''} = event
  if (isMoved) removeOutdatedMoves(database, eventId, body)
  const isForAll = mode === 'allMembers'
  const attendance = readAttendance(database, eventId)
  const isRecipient = (userId: string) => {
    const {going = 'no'} = attendance[userId] ?? {}
    // Personal events also notify people who are invited or interested.
    return isForAll || !communityId ? !['', 'no'].includes(going) : going === 'yes'
  }
  const members = (isForAll ? listGroupsNotBanning(database, event, senderId) : []).flatMap(
    groupId => Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {}),
  )
  const recipients = [...members, ...Object.keys(attendance).filter(isRecipient)].filter(
    userId => includesUser(userId) && isEventFor(database, eventId, event, userId),
  )
  const chosen = new Set(isForAll || mode === 'rsvpedOnly' ? recipients : [])
  // A new date can change when users are charged. Their mail about that contains the new date.
  const hasOtherMail = (userId: string) =>
    database.readNumber(`inbox/notifications/${userId}/payment_${eventId}/lastModifiedAt`) >=
    (event.lastUpdateTimestamp ?? Infinity)
  const zoneOf = (userId: string) => zoneOfReader(database, userId) ?? event.timezone ?? 'UTC'
  const waiting = new Set(listShownAsWaiting(event, attendance))
  // Attendees may not know the place even if it hasn't changed now: a host may have changed it silently before.
  const earlierPlace = before && !hasNewLocation(event, before) ? describePlace(event) : ''
  for (const isWaiting of [false, true]) {
    const readers = [...chosen.union(misinformedIds)].filter(id => waiting.has(id) === isWaiting)
    for (const [zone, userIds] of Map.groupBy(readers, zoneOf)) {
      sendEventNotification(world, event, {
        before,
        body: isMoved && before ? describeMove(event, before, {isWaiting, zone}) : body,
        channelId: isNew ? 'eventsNew' : 'eventsUpdated',
        isMailedTo: userId =>
          (chosen.has(userId) || hasNoPushes(world)(userId)) && !hasOtherMail(userId),
        isImportantTo: userId => isMoved && isInterested(attendance[userId]),
        notificationType: type,
        // The body of a moved event contains the new time or place.
        pushDetails: isMoved ? () => earlierPlace : undefined,
        senderId,
        userIds,
      })
    }
  }
}

/** The groups whose members were all notified of the event. */
const announcedPath = (eventId: string) => `announcedEvents/${eventId}`

export const isAnnounced = (database: Database, eventId: string) =>
  database.read(announcedPath(eventId)) !== null

const markAsAnnounced = ({database}: World, eventId: string, groupIds: readonly string[]) =>
  database.write(
    Object.fromEntries(groupIds.map(groupId => [`${announcedPath(eventId)}/${groupId}`, true])),
  )

/** Stores that all members were notified, so that groups that agree to co-host later are notified as well. */
export const recordAnnouncement = (world: World, event: EventRecord) =>
  markAsAnnounced(world, event.eventId ?? '', hostingGroupIds(event))

/**
 * Notifies the members of a new co-hosting group, except for those who know the event from another group. Does
 * nothing if the group has co-hosted it before.
 */
export function announceToPartner(
  world: World,
  event: EventRecord,
  {groupId, leaderId}: {groupId: string; leaderId: string},
) {
  const {database} = world
  const {eventId = '', ownerId = ''} = event
  const announced = database.read<Record<string, boolean>>(announcedPath(eventId))
  if (hasEnded(event) || !announced || announced[groupId]) return
  markAsAnnounced(world, eventId, [groupId])
  const attendance = readAttendance(database, eventId)
  const otherGroups = hostingGroupIds(event).filter(id => id !== groupId)
  const knowsEvent = (userId: string) =>
    userId === leaderId ||
    attendance[userId] !== undefined ||
    otherGroups.some(id => findMember(database, id, userId) !== null)
  notifyOfEvent(world, event, 'allMembers', {
    body: newEventBy(nameOf(database, ownerId)),
    includesUser: userId => !knowsEvent(userId),
    isNew: true,
    senderId: ownerId,
    type: 'Event_NewEvent',
  })
}

const removalTexts = {
  /** for people who were interested or invited, or had declined */
  listed: ['You are no longer on the list of this event', 'このイベントのリストから外れました'],
  refunded: [
    'You are no longer registered for this event. Your payment is refunded.',
    'このイベントの参加登録が取り消されました。お支払いいただいた金額は返金されます。',
  ],
  registered: [
    'You are no longer registered for this event',
    'このイベントの参加登録が取り消されました',
  ],
} as const satisfies Record<string, BilingualText>

/** Notifies a person whom a host removed from the list, and tells them whether they get a refund. */
export const notifyRemovedGuest = (
  world: World,
  event: EventRecord,
  userId: string,
  {isRefunded, wasRegistered = true}: {isRefunded: boolean; wasRegistered?: boolean},
) =>
  sendEventNotification(world, event, {
    body: removalTexts[isRefunded ? 'refunded' : wasRegistered ? 'registered' : 'listed'],
    channelId: 'miscellaneousImportant',
    isMailedTo: () => wasRegistered,
    isUnlimited: isRefunded,
    notificationType: 'Event_Changed',
    userIds: [userId],
  })

/**
 * Counts an invitation to a user or a group. Returns false if the sender has reached the limit for this
 * recipient.
 */
export const consumeInvitationLimit = (
  {rateLimiter}: World,
  senderId: string,
  recipientId: string,
) => rateLimiter.consume('invitationsToOnePerson', `${senderId} ${recipientId}`)

/** Lists the added hosts, except for the user who made the change. */
export function listNewHosts(event: EventRecord, before: EventRecord | null, byUserId: string) {
  const previousHostIds = before?.isDraft ? [event.ownerId] : hostIds(before ?? {})
  return hostIds(event).filter(userId => userId !== byUserId && !previousHostIds.includes(userId))
}

/** Notifies people who were added as hosts. */
export const notifyNewHosts = (
  world: World,
  event: EventRecord,
  before: EventRecord | null,
  senderId: string,
) => {
  if (event.isDraft) return
  const sender = nameOf(world.database, senderId)
  sendEventNotification(world, event, {
    body: [
      `${sender} made you a host of this event`,
      `${sender}さんがあなたをこのイベントのホストに追加しました`,
    ],
    channelId: 'miscellaneousImportant',
    isMailedTo: hasNoPushes(world),
    notificationType: 'Event_NewHost',
    senderId,
    userIds: listNewHosts(event, before, senderId).filter(id =>
      consumeInvitationLimit(world, senderId, id),
    ),
  })
}

const notifyLeadersOfCollabRequest = (
  world: World,
  event: EventRecord,
  groupId: string,
  {
    isInboxOnly,
    senderId,
    userIds,
  }: {isInboxOnly?: boolean; senderId?: string; userIds: readonly string[]},
) => {
  const {database} = world
  const {communityId = '', eventId = '', name = '', ownerId = ''} = event
  const groupName = readGroup(database, groupId)?.communityName ?? ''
  const hostName = readGroup(database, communityId)?.communityName ?? nameOf(database, ownerId)
  const japaneseHostName = communityId ? `「${hostName}」` : `${hostName}さん`
  notifyPeople(world, {
    body: [
      `${hostName} asks ${groupName} to hold this event with them`,
      `${japaneseHostName}が「${groupName}」にこのイベントの共同開催を依頼しています`,
    ],
    channelId: 'eventsUpdated',
    communityId: groupId,
    deepLink: ZorviLinks.Events_Collab_Request({communityId: groupId, eventId}),
    inboxId: `collab_${eventId}`,
    inboxPicture: pictureOfEvent(event),
    isInboxOnly,
    isMailedTo: hasNoPushes(world),
    mailDetails: userId => describeForMail(database, event, userId),
    notificationType: 'Event_CollabInvite',
    pushDetails: userId => describeForPush(database, event, userId),
    senderId,
    title: name,
    userIds,
  })
}

/** Anybody can invite a group to any number of events, which would hide everything else in the inbox. */
const maxOpenCollabRequests = 20

/**
 * Notifies a group's new leader about invitations to host events that are still unanswered: those to the next
 * events. The group's list of events shows all.
 */
export function notifyOfOpenCollabRequests(
  world: World,
  groupId: string,
  userId: string,
  {isInboxOnly}: {isInboxOnly?: boolean} = {},
) {
  const open = readAllEvents(world.database)
    .filter(({event}) => !event.isDraft && !event.canceled && !hasEnded(event))
    .filter(({event}) => invitedGroupIds(event).includes(groupId))
    .sort((one, other) => (one.event.timestamp ?? 0) - (other.event.timestamp ?? 0))
  for (const {event, eventId} of open.slice(0, maxOpenCollabRequests)) {
    const senderId = event.collaborators?.[groupId]?.createdBy
    notifyLeadersOfCollabRequest(world, {...event, eventId}, groupId, {
      isInboxOnly,
      senderId,
      userIds: [userId],
    })
  }
}

/** Notifies the leaders of groups that were just invited to host the event. */
export function notifyInvitedGroups(
  world: World,
  event: EventRecord,
  before: EventRecord | null,
  senderId: string,
) {
  if (event.isDraft) return
  const previousIds = before?.isDraft ? [] : invitedGroupIds(before ?? {})
  for (const groupId of invitedGroupIds(event).filter(id => !previousIds.includes(id))) {
    // Anybody can invite any group, so notifications are limited per sender, and per sender and group.
    if (!world.rateLimiter.consume('invitations', senderId)) return
    if (!consumeInvitationLimit(world, senderId, groupId)) continue
    const leaders = world.database.read<object>(`communityProfiles/${groupId}/leadUserIds`)
    notifyLeadersOfCollabRequest(world, event, groupId, {
      senderId,
      userIds: Object.keys(leaders ?? {}),
    })
  }
}
