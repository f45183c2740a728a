import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {NotificationType} from '../../../components/src/model/notifications/NotificationType.ts'
import {type News, notifyPeople} from '../notifications/notifyPeople.ts'
import {nameOf} from '../records/people.ts'
import type {Told} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {hostIds, invitedGroupIds, readAttendance} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {groupOfGuest, isEventFor, listOpenGroups} from './eventRights.ts'

type EventNews = {
  body: Told
  /** Some of those whom the host chose hear something else. */
  isFor?: (userId: string) => boolean
  isNew?: boolean
  senderId: string
  type: NotificationType
}

export const newEventBy = (author: string): Told => [
  `New event by ${author}`,
  `${author}さんの新しいイベント`,
]

/** How an event looks in people's news. */
export const pictureOfEvent = ({image, name}: EventRecord) => ({imageAlt: name, imageUri: image})

type NewsOfEvent = Omit<News, 'communityId' | 'deepLink' | 'inboxId' | 'inboxPicture' | 'title'> & {
  title?: News['title']
}

/** Each is told in a group of their own, whose switch and badges count. */
export function notifyOfEvent(world: World, event: EventRecord, news: NewsOfEvent) {
  const {eventId = '', name = ''} = event
  const groupOf = (userId: string) => groupOfGuest(world.database, event, userId)
  for (const [groupId, userIds] of Map.groupBy(news.userIds, groupOf)) {
    notifyPeople(world, {
      title: name,
      ...news,
      communityId: groupId,
      deepLink: ZorviLinks.Event_Details(groupId, eventId),
      inboxId: `event_${eventId}`,
      inboxPicture: pictureOfEvent(event),
      userIds,
    })
  }
}

const listAnswered = ({database}: World, eventId: string) =>
  Object.entries(readAttendance(database, eventId))
    .filter(([, {going}]) => going && going !== 'no')
    .map(([userId]) => userId)

/** Tells of an event whom its host chose: nobody, those who answered, or all members as well. */
export function tellOfEvent(
  world: World,
  event: EventRecord,
  mode: string,
  {body, isFor = () => true, isNew = false, senderId, type}: EventNews,
) {
  if (mode !== 'allMembers' && mode !== 'rsvpedOnly') return
  const {eventId = ''} = event
  const groupIds = mode === 'allMembers' ? listOpenGroups(world.database, event, senderId) : []
  const members = groupIds.flatMap(groupId =>
    Object.keys(world.database.read<object>(`communityMembers/${groupId}`) ?? {}),
  )
  notifyOfEvent(world, event, {
    body,
    channelId: isNew ? 'eventsNew' : 'eventsUpdated',
    notificationType: type,
    senderId,
    userIds: [...members, ...listAnswered(world, eventId)].filter(
      userId => isFor(userId) && isEventFor(world.database, eventId, event, userId),
    ),
  })
}

/** Hosts are promised that whoever they take off the list hears of it, and of the money they get back. */
export const tellRemoved = (
  world: World,
  event: EventRecord,
  userId: string,
  {isRefunded}: {isRefunded: boolean},
) =>
  notifyOfEvent(world, event, {
    body: isRefunded
      ? [
          'You are no longer registered for this event. Your payment is refunded.',
          'このイベントの参加登録が取り消されました。お支払いいただいた金額は返金されます。',
        ]
      : ['You are no longer registered for this event', 'このイベントの参加登録が取り消されました'],
    channelId: 'eventsUpdated',
    notificationType: 'Event_Changed',
    userIds: [userId],
  })

/** Whoever plans one event after another puts friends on many lists, and rings them for some. */
export const mayRing = ({uses}: World, senderId: string, userId: string) =>
  uses.take('invitationsToOnePerson', `${senderId} ${userId}`)

/** Those who become hosts by what somebody else has saved. */
export function listNewHosts(event: EventRecord, before: EventRecord | null, byUserId: string) {
  const known = before?.isDraft ? [event.ownerId] : hostIds(before ?? {})
  return hostIds(event).filter(userId => userId !== byUserId && !known.includes(userId))
}

/** Nobody runs an event without knowing of it. */
export const tellNewHosts = (
  world: World,
  event: EventRecord,
  before: EventRecord | null,
  senderId: string,
) => {
  if (event.isDraft) return
  const sender = nameOf(world.database, senderId)
  notifyOfEvent(world, event, {
    body: [
      `${sender} made you a host of this event`,
      `${sender}さんがあなたをこのイベントのホストに追加しました`,
    ],
    channelId: 'miscellaneousImportant',
    notificationType: 'Event_NewHost',
    senderId,
    userIds: listNewHosts(event, before, senderId).filter(id => mayRing(world, senderId, id)),
  })
}

/** Asks the leaders of groups that an event has just been offered to. */
export function tellInvitedGroups(
  world: World,
  event: EventRecord,
  before: EventRecord | null,
  senderId: string,
) {
  if (event.isDraft) return
  const {eventId = '', name = ''} = event
  const known = before?.isDraft ? [] : invitedGroupIds(before ?? {})
  for (const groupId of invitedGroupIds(event).filter(id => !known.includes(id))) {
    // Anybody may ask any group, though not its leaders' phones all day.
    if (!world.uses.take('invitations', senderId)) return
    if (!mayRing(world, senderId, groupId)) continue
    const leaders = world.database.read<object>(`communityProfiles/${groupId}/leadUserIds`)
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
      userIds: Object.keys(leaders ?? {}),
    })
  }
}
