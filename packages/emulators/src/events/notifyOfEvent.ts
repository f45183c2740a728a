import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {NotificationType} from '../../../components/src/model/notifications/NotificationType.ts'
import {type AppNotification, notifyPeople} from '../notifications/notifyPeople.ts'
import {nameOf} from '../records/people.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {describeForMail} from './describeForMail.ts'
import {
  hasEnded,
  hostIds,
  invitedGroupIds,
  isInterested,
  readAllEvents,
  readAttendance,
} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {findGroupForUser, isEventFor, listGroupsNotBanning} from './eventRights.ts'

type EventChangeNotification = {
  /** the event as it was before a change */
  before?: EventRecord
  body: BilingualText
  /** What else some are told, also those whom the host didn't choose. */
  corrections?: ReadonlyMap<string, BilingualText>
  /** Some of those whom the host chose hear something else. */
  isFor?: (userId: string) => boolean
  /** It has another time or place. */
  isMoved?: boolean
  isNew?: boolean
  senderId: string
  type: NotificationType
}

export const newEventBy = (author: string): BilingualText => [
  `New event by ${author}`,
  `${author}さんの新しいイベント`,
]

/** How an event looks in people's news. */
export const pictureOfEvent = ({image, name}: EventRecord) => ({imageAlt: name, imageUri: image})

type EventNotification = Omit<
  AppNotification,
  'communityId' | 'deepLink' | 'eventId' | 'inboxId' | 'inboxPicture' | 'mailDetails' | 'title'
> & {
  /** the event as it was: e-mails name what has changed */
  before?: EventRecord
  title?: AppNotification['title']
}

/** Each is told in a group of their own, whose switch and badges count. */
export function sendEventNotification(
  world: World,
  event: EventRecord,
  {before, ...news}: EventNotification,
) {
  const {eventId = '', name = ''} = event
  const groupOf = (userId: string) => findGroupForUser(world.database, event, userId)
  for (const [groupId, userIds] of Map.groupBy(news.userIds, groupOf)) {
    notifyPeople(world, {
      title: name,
      ...news,
      communityId: groupId,
      deepLink: ZorviLinks.Event_Details(groupId, eventId),
      eventId,
      inboxId: `event_${eventId}`,
      inboxPicture: pictureOfEvent(event),
      mailDetails: userId => describeForMail(world.database, event, userId, before),
      userIds,
    })
  }
}

/** Tells of an event whom its host chose: nobody, those who are registered, or all members as well. */
export function notifyOfEvent(
  world: World,
  event: EventRecord,
  mode: string,
  {
    before,
    body,
    corrections = new Map(),
    isFor = () => true,
    isMoved = false,
    isNew = false,
    senderId,
    type,
  }: EventChangeNotification,
) {
  const {database} = world
  const {communityId, eventId = ''} = event
  const isForAll = mode === 'allMembers'
  const attendance = readAttendance(database, eventId)
  const isRecipient = (userId: string) => {
    const {going = 'no'} = attendance[userId] ?? {}
    // Outside of groups, whoever is invited hears of it too.
    return isForAll || !communityId ? !['', 'no'].includes(going) : going === 'yes'
  }
  const members = (isForAll ? listGroupsNotBanning(database, event, senderId) : []).flatMap(
    groupId => Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {}),
  )
  const recipients = [...members, ...Object.keys(attendance).filter(isRecipient)].filter(
    userId => isFor(userId) && isEventFor(database, eventId, event, userId),
  )
  const chosen = new Set(isForAll || mode === 'rsvpedOnly' ? recipients : [])
  const everybody = [...chosen.union(new Set(corrections.keys()))]
  for (const [words, userIds] of Map.groupBy(everybody, id => corrections.get(id) ?? body)) {
    sendEventNotification(world, event, {
      before,
      body: words,
      channelId: isNew ? 'eventsNew' : 'eventsUpdated',
      isMailedTo: userId => chosen.has(userId),
      isImportantTo: userId => isMoved && isInterested(attendance[userId]),
      notificationType: type,
      senderId,
      userIds,
    })
  }
}

const removalTexts = {
  /** They were interested or invited, or had said that they don't come. */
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

/** Hosts are promised that whoever they take off the list hears of it, and of the money they get back. */
export const notifyRemovedGuests = (
  world: World,
  event: EventRecord,
  userId: string,
  {isRefunded, wasRegistered = true}: {isRefunded: boolean; wasRegistered?: boolean},
) =>
  sendEventNotification(world, event, {
    body: removalTexts[isRefunded ? 'refunded' : wasRegistered ? 'registered' : 'listed'],
    channelId: 'eventsUpdated',
    isMailedTo: () => wasRegistered,
    notificationType: 'Event_Changed',
    userIds: [userId],
  })

/** Whoever plans one event after another puts friends on many lists, and rings them for some. */
export const takeInvitation = ({rateLimiter: uses}: World, senderId: string, userId: string) =>
  uses.consume('invitationsToOnePerson', `${senderId} ${userId}`)

/** Those who become hosts by what somebody else has saved. */
export function listNewHosts(event: EventRecord, before: EventRecord | null, byUserId: string) {
  const known = before?.isDraft ? [event.ownerId] : hostIds(before ?? {})
  return hostIds(event).filter(userId => userId !== byUserId && !known.includes(userId))
}

/** Nobody runs an event without knowing of it. */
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
    notificationType: 'Event_NewHost',
    senderId,
    userIds: listNewHosts(event, before, senderId).filter(id =>
      takeInvitation(world, senderId, id),
    ),
  })
}

const notifyLeadersOfRequest = (
  world: World,
  event: EventRecord,
  groupId: string,
  {senderId, userIds}: {senderId?: string; userIds: readonly string[]},
) => {
  const {eventId = '', name = ''} = event
  notifyPeople(world, {
    body: [
      'Your group is asked to hold this event too',
      'このイベントの共同開催を依頼されています',
    ],
    channelId: 'eventsUpdated',
    communityId: groupId,
    deepLink: ZorviLinks.Events_Collab_Request({communityId: groupId, eventId}),
    inboxId: `collab_${eventId}`,
    inboxPicture: pictureOfEvent(event),
    notificationType: 'Event_CollabInvite',
    senderId,
    title: name,
    userIds,
  })
}

/** What its former leaders have not answered waits for who leads the group now. */
export function notifyOfOpenRequests(world: World, groupId: string, userId: string) {
  for (const {event, eventId} of readAllEvents(world.database)) {
    if (event.isDraft || event.canceled || hasEnded(event)) continue
    if (!invitedGroupIds(event).includes(groupId)) continue
    const senderId = event.collaborators?.[groupId]?.createdBy
    notifyLeadersOfRequest(world, {...event, eventId}, groupId, {senderId, userIds: [userId]})
  }
}

/** Asks the leaders of groups that an event has just been offered to. */
export function notifyInvitedGroups(
  world: World,
  event: EventRecord,
  before: EventRecord | null,
  senderId: string,
) {
  if (event.isDraft) return
  const known = before?.isDraft ? [] : invitedGroupIds(before ?? {})
  for (const groupId of invitedGroupIds(event).filter(id => !known.includes(id))) {
    // Anybody may ask any group, though not its leaders' phones all day.
    if (!world.rateLimiter.consume('invitations', senderId)) return
    if (!takeInvitation(world, senderId, groupId)) continue
    const leaders = world.database.read<object>(`communityProfiles/${groupId}/leadUserIds`)
    notifyLeadersOfRequest(world, event, groupId, {senderId, userIds: Object.keys(leaders ?? {})})
  }
}
