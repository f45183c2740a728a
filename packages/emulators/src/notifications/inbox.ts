import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {canBeCalled} from '../chat/chatRights.ts'
import {findThread} from '../chat/threads.ts'
import {withoutMarks} from '../content/asWritten.ts'
import {audienceOf, readBenefit} from '../content/benefits.ts'
import type {Database, Path} from '../database/Database.ts'
import {holdingGroupIds, invitedGroupIds, readAnswer, readEvent} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {isEventFor, isForRoles, runsEvents} from '../events/eventRights.ts'
import {findMember, isBanned} from '../records/membership.ts'
import {nameOf} from '../records/people.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import type {DatabaseTrigger, World} from '../World.ts'

/** The bell tells of unread news since the person last looked into the inbox. */
function countNews({database}: World, userId: string) {
  const lastVisit = database.readNumber(
    `userImpressions/${userId}/NotificationCenterScreen/lastTimestamp`,
  )
  const items =
    database.read<Record<string, InboxNotification>>(`inbox/notifications/${userId}`) ?? {}
  return Object.values(items).filter(
    ({lastModifiedAt = 0, lastReadAt}) => !lastReadAt && lastModifiedAt > lastVisit,
  ).length
}

const isOfInbox = ([area, second, third]: Path) =>
  (area === 'inbox' && second === 'notifications' && third) ||
  (area === 'userImpressions' && second && (!third || third === 'NotificationCenterScreen'))

export const onInboxesChanged: DatabaseTrigger = (world, paths) => {
  const people = new Set(
    paths.filter(isOfInbox).map(path => (path[0] === 'inbox' ? path[2]! : path[1]!)),
  )
  const changes: Record<string, number | null> = {}
  for (const userId of people) {
    const path = `inAppBadges/${userId}/inboxNotifications`
    const count = countNews(world, userId)
    if ((world.database.read(path) ?? 0) !== count) changes[path] = count || null
  }
  if (Object.keys(changes).length > 0) world.database.write(changes)
}

type Inbox = Record<string, InboxNotification>
type Found = {inboxId: string; item: InboxNotification; userId: string}

const readInboxes = (database: Database) =>
  database.read<Record<string, Inbox>>('inbox/notifications') ?? {}

const readInbox = (database: Database, userId: string) => ({
  [userId]: database.read<Inbox>(`inbox/notifications/${userId}`) ?? {},
})

function takeBack(
  database: Database,
  inboxes: Readonly<Record<string, Inbox>>,
  isStale: (found: Found) => boolean,
) {
  const stale = Object.entries(inboxes).flatMap(([userId, items]) =>
    Object.entries(items)
      .filter(([inboxId, item]) => isStale({inboxId, item, userId}))
      .map(([inboxId]) => [`inbox/notifications/${userId}/${inboxId}`, null]),
  )
  if (stale.length > 0) database.write(Object.fromEntries(stale))
}

type Rewording = {inboxId: string; told: BilingualText; userId: string; words: BilingualText}

/** News that hold these words say something else from now on; whoever has read them isn't called again. */
export function rewordNews(database: Database, {inboxId, told, userId, words}: Rewording) {
  const path = `inbox/notifications/${userId}/${inboxId}/body`
  const asStored = (text: BilingualText) =>
    withoutMarks(inLanguage(text, readsJapanese(database, userId)))
  if (!database.read<string>(path)?.includes(asStored(words))) return
  database.write({[path]: asStored(told)})
}

const isReminder = ({type}: InboxNotification) => type === 'Event_Reminder'

/** What it says of an event's time holds no more. */
export const removeReminders = (database: Database, eventId: string) =>
  takeBack(
    database,
    readInboxes(database),
    ({inboxId, item}) => inboxId === `event_${eventId}` && isReminder(item),
  )

/** Somebody tells the group of an event; what concerns a person's own place has no sender. */
const isAnnouncement = ({senderId, type}: InboxNotification) =>
  type === 'Event_NewEvent' || (type !== 'Event_Canceled' && senderId !== undefined)

/** Nobody is drawn to an event that doesn't take place; those who were coming are told so. */
export const removeCanceledEventNews = (database: Database, eventId: string) =>
  takeBack(
    database,
    readInboxes(database),
    ({inboxId, item}) =>
      inboxId === `collab_${eventId}` ||
      (inboxId === `event_${eventId}` && (isAnnouncement(item) || isReminder(item))),
  )

/** Those whom an event is no longer for had read of it while it was. */
export const removeNewsOfHiddenEvents: DatabaseTrigger = ({database}, paths) => {
  const events = new Map<string, EventRecord>(
    paths.flatMap(([area, , id, field]) => {
      const event = area === 'events' && id && !field ? readEvent(database, id) : null
      if (!event || !isForRoles(event)) return []
      // Those of its chat quote what is said there.
      return ['event', 'thread'].map(kind => [`${kind}_${id}`, event] as const)
    }),
  )
  if (events.size === 0) return
  takeBack(database, readInboxes(database), ({inboxId, item, userId}) => {
    const event = events.get(inboxId)
    return (
      event !== undefined &&
      (isAnnouncement(item) || isReminder(item)) &&
      !isEventFor(database, event.eventId ?? '', event, userId) &&
      !runsEvents(database, event.communityId ?? '', userId)
    )
  })
}

/** Whether an invitation has had its answer, or was taken back. */
function isSettled(database: Database, {inboxId, item, userId}: Found) {
  const [kind, id = ''] = inboxId.split(/_(.*)/s)
  if (item.type === 'Event_CollabInvite') {
    const asked = invitedGroupIds(readEvent(database, id) ?? {})
    return !asked.some(
      communityId => item.deepLink === ZorviLinks.Events_Collab_Request({communityId, eventId: id}),
    )
  }
  if (item.type !== 'Prospect_Invited') return false
  return kind === 'invite'
    ? database.read(`userSettings/${userId}/personalInviteIds/${id}`) === null
    : readAnswer(database, id, userId)?.going !== 'invited'
}

/** An invitation is news until it is answered, in whatever way. */
export const removeAnsweredInvitations: DatabaseTrigger = ({database}, paths) => {
  const people = new Set<string>()
  const events = new Set<string>()
  for (const [area, first = '', second = '', third = ''] of paths) {
    if (area === 'userSettings' && second === 'personalInviteIds') people.add(first)
    if (area === 'eventAttendance' && third) people.add(third)
    if (area === 'events' && second && !third) events.add(`collab_${second}`)
  }
  for (const userId of people) {
    takeBack(database, readInbox(database, userId), found => isSettled(database, found))
  }
  if (events.size === 0) return
  takeBack(
    database,
    readInboxes(database),
    found => events.has(found.inboxId) && isSettled(database, found),
  )
}

/** What still concerns those who are out of a group: their money, and events that they are part of. */
function isOwnMatter(database: Database, groupId: string, {inboxId, item, userId}: Found) {
  const [kind = '', id = ''] = inboxId.split(/_(.*)/s)
  if (kind === 'membership' || kind === 'payment') return true
  // It may tell of a refund.
  if (kind === 'event' && !isAnnouncement(item) && !isReminder(item)) return true
  const {going = 'no'} = readAnswer(database, id, userId) ?? {}
  return going !== 'no' && !isBanned(database, groupId, userId)
}

/** The groups through which somebody finds an event or a benefit, and the chats of both. */
function listWays(database: Database, inboxId: string, userId: string) {
  const [kind = '', id = ''] = inboxId.split(/_(.*)/s)
  if (!['benefit', 'event', 'thread'].includes(kind)) return []
  const event = readEvent(database, id)
  if (event) return isEventFor(database, id, event, userId) ? holdingGroupIds(event) : []
  return audienceOf(database, readBenefit(database, id) ?? {})
}

/** What news lead to once their reader is out of a group, but still in another one that has it too. */
function findOtherWay(database: Database, groupId: string, {inboxId, item, userId}: Found) {
  const otherId = listWays(database, inboxId, userId).find(
    id => id !== groupId && findMember(database, id, userId),
  )
  const place = (id: string) => `/${encodeURIComponent(id)}/`
  return (otherId && item.deepLink?.replace(place(groupId), place(otherId))) || null
}

/** Whoever is out of a group finds nothing behind its news, unless another way leads there. */
export const removeNewsOfLeftGroups: DatabaseTrigger = ({database}, paths) => {
  for (const [area, groupId = '', userId = '', field] of paths) {
    if (!userId || field) continue
    const isOut =
      (area === 'communityMembers' && !findMember(database, groupId, userId)) ||
      (area === 'communityBans' && isBanned(database, groupId, userId))
    if (!isOut) continue
    const changes: Record<string, string | null> = {}
    for (const [inboxId, item] of Object.entries(readInbox(database, userId)[userId] ?? {})) {
      if (item.deepLink?.split('/')[2] !== encodeURIComponent(groupId)) continue
      const found = {inboxId, item, userId}
      const path = `inbox/notifications/${userId}/${inboxId}`
      const otherWay = findOtherWay(database, groupId, found)
      if (otherWay) changes[`${path}/deepLink`] = otherWay
      else if (!isOwnMatter(database, groupId, found)) changes[path] = null
    }
    if (Object.keys(changes).length > 0) database.write(changes)
  }
}

/** What an inbox item is about, by the record that it leads to. */
const kinds: Readonly<Record<string, readonly string[]>> = {
  benefits: ['benefit'],
  communityMembers: ['member'],
  communityProspects: ['planRequest', 'prospect'],
  events: ['collab', 'event'],
  invites: ['invite'],
  threads: ['thread'],
}

/** These lists stand one step below their area. */
const isNested = (area: string) => area === 'events' || area === 'invites'

const isOfGroup = (area: string) => area.startsWith('community')

/** Whether a record that news can be about is no more. */
export const isGone = (database: Database, path: Path) => {
  const [area = ''] = path
  const depth = isOfGroup(area) || isNested(area) ? 3 : 2
  return Object.hasOwn(kinds, area) && path.length === depth && database.get(path) === null
}

/** News of what is no more would lead nowhere. */
export const removeNewsOfDeletedRecords: DatabaseTrigger = ({database}, paths) => {
  const inboxIds = paths.flatMap(path => {
    const [area = ''] = path
    if (!isGone(database, path)) return []
    const subject = path.slice(isOfGroup(area) ? 1 : -1).join('_')
    return kinds[area]!.map(kind => `${kind}_${subject}`)
  })
  if (inboxIds.length === 0) return
  const stale = Object.keys(database.read<object>('inbox/notifications') ?? {})
    .flatMap(userId => inboxIds.map(inboxId => `inbox/notifications/${userId}/${inboxId}`))
    .filter(path => database.read(path) !== null)
  if (stale.length > 0) database.write(Object.fromEntries(stale.map(path => [path, null])))
}

/** The news that are headed by a name, by the record that has it. */
const headedKinds: Readonly<Record<string, readonly string[]>> = {
  events: ['collab', 'event', 'payment'],
  threads: ['thread'],
  userSettings: ['member', 'planRequest', 'prospect'],
}
const otherwiseHeaded: readonly unknown[] = ['Chat_NewMessage', 'Event_Reminder']

/** A new name is for those alone who can still look up what has it. */
function mayKnowName(database: Database, kind: string, id: string, userId: string) {
  if (headedKinds.userSettings?.includes(kind)) return true
  const thread = kind === 'thread' && findThread(database, id)
  if (thread) return canBeCalled(database, id, thread)(userId)
  const event = readEvent(database, id)
  return event !== null && isEventFor(database, id, event, userId)
}

/** News stand under the name that whoever or whatever they tell of has now. */
export const updateNamesInNews: DatabaseTrigger = ({database}, paths) => {
  const names = new Map<string, string>()
  for (const path of paths) {
    const [area = ''] = path
    const kinds = headedKinds[area]
    const depth = area === 'events' ? 3 : 2
    const [id, field = 'name'] = path.slice(depth - 1)
    if (!kinds || !id || !/name$/i.test(field)) continue
    const isPerson = area === 'userSettings'
    const record = path.slice(0, depth).join('/')
    const name = isPerson ? nameOf(database, id) : database.read<string>(`${record}/name`)
    if (name) for (const kind of kinds) names.set(`${kind} ${id}`, name)
  }
  if (names.size === 0) return
  const changes: Record<string, string> = {}
  for (const [userId, items] of Object.entries(readInboxes(database))) {
    for (const [inboxId, {imageAlt, title, type}] of Object.entries(items)) {
      const [kind = '', ...parts] = inboxId.split('_')
      const id = parts.at(-1) ?? ''
      const name = names.get(`${kind} ${id}`)
      if (!name || name === title || otherwiseHeaded.includes(type)) continue
      if (!mayKnowName(database, kind, id, userId)) continue
      const item = `inbox/notifications/${userId}/${inboxId}`
      changes[`${item}/title`] = name
      if (imageAlt === title) changes[`${item}/imageAlt`] = name
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** A push token is one device's: whoever signs in there last gets its pushes. */
export const onDevicesChanged: DatabaseTrigger = ({database}, paths) => {
  for (const [area, userId, deviceId] of paths) {
    if (area !== 'userDevices' || !userId || !deviceId) continue
    const token = database.read(`userDevices/${userId}/${deviceId}/notificationToken`)
    if (!token) continue
    const others = database.read<Devices>('userDevices')
    const stale = Object.entries(others ?? {}).flatMap(([otherId, devices]) =>
      Object.entries(devices)
        .filter(([, device]) => otherId !== userId && device.notificationToken === token)
        .map(([id]) => [`userDevices/${otherId}/${id}/notificationToken`, null]),
    )
    if (stale.length > 0) database.write(Object.fromEntries(stale))
  }
}

/** A phone that was signed out from another one reads along no longer. */
export const registerSessionListener = (world: World) => {
  world.accounts.onSessionsEnded = userId => {
    world.database.write({[`userDevices/${userId}`]: null})
    world.rightsChanged()
  }
}

type Devices = Record<string, Record<string, {notificationToken?: string}>>

export const isKnownPushToken = ({database}: World, token: string) =>
  token !== '' &&
  Object.values(database.read<Devices>('userDevices') ?? {}).some(devices =>
    Object.values(devices).some(device => device.notificationToken === token),
  )
