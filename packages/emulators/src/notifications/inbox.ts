import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {isReaderOf} from '../chat/chatRights.ts'
import {findThread} from '../chat/threads.ts'
import {escapeMarkdown} from '../content/escapeText.ts'
import {listAudienceGroups, readBenefit} from '../content/benefits.ts'
import type {Database, Path} from '../database/Database.ts'
import {hostingGroupIds, invitedGroupIds, readAnswer, readEvent} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {isEventFor, isForRoles, canEditAllEvents} from '../events/eventRights.ts'
import {findMember, isBanned} from '../records/membership.ts'
import {nameOf} from '../records/people.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import type {DatabaseTrigger, World} from '../World.ts'

/** Counts the items for the badge of the bell: unread, and newer than the user's last visit to the inbox. */
function countUnreadItems({database}: World, userId: string) {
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
    const count = countUnreadItems(world, userId)
    if ((world.database.read(path) ?? 0) !== count) changes[path] = count || null
  }
  if (Object.keys(changes).length > 0) world.database.write(changes)
}

type Inbox = Record<string, InboxNotification>
type InboxEntry = {inboxId: string; item: InboxNotification; userId: string}

const readInboxes = (database: Database) =>
  database.read<Record<string, Inbox>>('inbox/notifications') ?? {}

const readInbox = (database: Database, userId: string) => ({
  [userId]: database.read<Inbox>(`inbox/notifications/${userId}`) ?? {},
})

function removeStaleItems(
  database: Database,
  inboxes: Readonly<Record<string, Inbox>>,
  isStale: (found: InboxEntry) => boolean,
) {
  const stale = Object.entries(inboxes).flatMap(([userId, items]) =>
    Object.entries(items)
      .filter(([inboxId, item]) => isStale({inboxId, item, userId}))
      .map(([inboxId]) => [`inbox/notifications/${userId}/${inboxId}`, null]),
  )
  if (stale.length > 0) database.write(Object.fromEntries(stale))
}

type Rewording = {
  inboxId: string
  newText: BilingualText
  userId: string
  currentText: BilingualText
}

/** Replaces a text in an inbox item. The item keeps its read state, and no push is sent. */
export function replaceInboxText(
  database: Database,
  {inboxId, newText, userId, currentText}: Rewording,
) {
  const path = `inbox/notifications/${userId}/${inboxId}/body`
  const asStored = (text: BilingualText) =>
    escapeMarkdown(inLanguage(text, readsJapanese(database, userId)))
  if (!database.read<string>(path)?.includes(asStored(currentText))) return
  database.write({[path]: asStored(newText)})
}

const isReminder = ({type}: InboxNotification) => type === 'Event_Reminder'

/** Removes an event's reminders from inboxes when its time or place has changed. */
export const removeReminders = (database: Database, eventId: string) =>
  removeStaleItems(
    database,
    readInboxes(database),
    ({inboxId, item}) => inboxId === `event_${eventId}` && isReminder(item),
  )

/**
 * Replaces earlier notifications about an event's time or place by one without them when the event moves again.
 * Not everybody is notified of every change.
 */
export function removeOutdatedMoves(database: Database, eventId: string, text: BilingualText) {
  const inboxId = `event_${eventId}`
  const changes = Object.entries(readInboxes(database)).flatMap(([userId, {[inboxId]: item}]) =>
    item?.type === 'Event_Changed' && isAnnouncement(item)
      ? [
          [
            `inbox/notifications/${userId}/${inboxId}/body`,
            escapeMarkdown(inLanguage(text, readsJapanese(database, userId))),
          ],
        ]
      : [],
  )
  if (changes.length > 0) database.write(Object.fromEntries(changes))
}

/** Whether the item is about the event itself. Items about the user's own registration have no sender. */
const isAnnouncement = ({senderId, type}: InboxNotification) =>
  type === 'Event_NewEvent' || (type !== 'Event_Canceled' && senderId !== undefined)

/** Removes notifications about a canceled event, except for those to people who were going. */
export const removeCanceledEventItems = (database: Database, eventId: string) =>
  removeStaleItems(
    database,
    readInboxes(database),
    ({inboxId, item}) =>
      inboxId === `collab_${eventId}` ||
      (inboxId === `event_${eventId}` && (isAnnouncement(item) || isReminder(item))),
  )

/**
 * Removes items about these events and their chats for users who can't see the events, because they are
 * limited to roles that the user doesn't have.
 */
export function removeItemsOfHiddenEvents(database: Database, eventIds: readonly string[]) {
  const events = new Map<string, EventRecord>(
    eventIds.flatMap(id => {
      const event = readEvent(database, id)
      if (!event || !isForRoles(event)) return []
      // Items of the event's chat quote its messages.
      return ['event', 'thread'].map(kind => [`${kind}_${id}`, event] as const)
    }),
  )
  if (events.size === 0) return
  removeStaleItems(database, readInboxes(database), ({inboxId, item, userId}) => {
    const event = events.get(inboxId)
    return (
      event !== undefined &&
      (isAnnouncement(item) || isReminder(item)) &&
      !isEventFor(database, event.eventId ?? '', event, userId) &&
      !canEditAllEvents(database, event.communityId ?? '', userId)
    )
  })
}

/** An event that was saved may be limited to some roles now. */
export const removeItemsOfLimitedEvents: DatabaseTrigger = ({database}, paths) =>
  removeItemsOfHiddenEvents(
    database,
    paths.flatMap(([area, , id, field]) => (area === 'events' && id && !field ? id : [])),
  )

/** Whether an invitation was answered or withdrawn. */
function isInvitationClosed(database: Database, {inboxId, item, userId}: InboxEntry) {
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

/** Removes invitations from inboxes once they are answered or withdrawn. */
export const removeAnsweredInvitations: DatabaseTrigger = ({database}, paths) => {
  const people = new Set<string>()
  const events = new Set<string>()
  for (const [area, first = '', second = '', third = ''] of paths) {
    if (area === 'userSettings' && second === 'personalInviteIds') people.add(first)
    if (area === 'eventAttendance' && third) people.add(third)
    if (area === 'events' && second && !third) events.add(`collab_${second}`)
  }
  for (const userId of people) {
    removeStaleItems(database, readInbox(database, userId), found =>
      isInvitationClosed(database, found),
    )
  }
  if (events.size === 0) return
  removeStaleItems(
    database,
    readInboxes(database),
    found => events.has(found.inboxId) && isInvitationClosed(database, found),
  )
}

/**
 * Whether a user who has left the group, or was removed, keeps the item: it is about their payments, or about
 * an event that they still attend.
 */
function staysAfterLeaving(
  database: Database,
  groupId: string,
  {inboxId, item, userId}: InboxEntry,
) {
  const [kind = '', id = ''] = inboxId.split(/_(.*)/s)
  if (kind === 'membership' || kind === 'payment') return true
  // It may announce a refund.
  if (kind === 'event' && !isAnnouncement(item) && !isReminder(item)) return true
  const {going = 'no'} = readAnswer(database, id, userId) ?? {}
  return going !== 'no' && !isBanned(database, groupId, userId)
}

/** Lists the groups that give the user access to the event, benefit or chat of an inbox item. */
function listGroupsWithAccess(database: Database, inboxId: string, userId: string) {
  const [kind = '', id = ''] = inboxId.split(/_(.*)/s)
  if (!['benefit', 'event', 'thread'].includes(kind)) return []
  const event = readEvent(database, id)
  if (event) return isEventFor(database, id, event, userId) ? hostingGroupIds(event) : []
  return listAudienceGroups(database, readBenefit(database, id) ?? {})
}

/** Finds the item's link in another of the user's groups that has the same event or benefit. */
function findLinkThroughOtherGroup(
  database: Database,
  groupId: string,
  {inboxId, item, userId}: InboxEntry,
) {
  const otherId = listGroupsWithAccess(database, inboxId, userId).find(
    id => id !== groupId && findMember(database, id, userId),
  )
  const linkPart = (id: string) => `/${encodeURIComponent(id)}/`
  return (otherId && item.deepLink?.replace(linkPart(groupId), linkPart(otherId))) || null
}

const linksToGroup = ({deepLink}: InboxNotification, groupId: string) =>
  deepLink?.split('/')[2] === encodeURIComponent(groupId)

/**
 * Removes the inbox items of a group that the user has left, or that banned them, since their links no longer
 * work. Items that another group also has get a link there.
 */
export const removeItemsOfLeftGroups: DatabaseTrigger = ({database}, paths) => {
  for (const [area, groupId = '', userId = '', field] of paths) {
    if (!userId || field) continue
    const isOut =
      (area === 'communityMembers' && !findMember(database, groupId, userId)) ||
      (area === 'communityBans' && isBanned(database, groupId, userId))
    if (!isOut) continue
    const changes: Record<string, string | null> = {}
    for (const [inboxId, item] of Object.entries(readInbox(database, userId)[userId] ?? {})) {
      if (!linksToGroup(item, groupId)) continue
      const found = {inboxId, item, userId}
      const path = `inbox/notifications/${userId}/${inboxId}`
      const otherLink = findLinkThroughOtherGroup(database, groupId, found)
      if (otherLink) changes[`${path}/deepLink`] = otherLink
      else if (!staysAfterLeaving(database, groupId, found)) changes[path] = null
    }
    if (Object.keys(changes).length > 0) database.write(changes)
  }
}

const requestTypes: readonly unknown[] = ['Event_CollabInvite', 'Prospect_NewPending']

/** Removes requests to a group from the inbox of a user who no longer leads it, and can't answer them. */
export const removeRequestsToGroup = (database: Database, groupId: string, userId: string) =>
  removeStaleItems(
    database,
    readInbox(database, userId),
    ({item}) => requestTypes.includes(item.type) && linksToGroup(item, groupId),
  )

/** The kinds of inbox items by the list that has the record they link to. */
const kindsByList: Readonly<Record<string, readonly string[]>> = {
  benefits: ['benefit'],
  communityMembers: ['member'],
  communityProspects: ['planRequest', 'prospect'],
  events: ['collab', 'event'],
  invites: ['invite'],
  threads: ['thread'],
}

/** The records of these lists are one level deeper, such as `events/v2/$event`. */
const isNested = (area: string) => area === 'events' || area === 'invites'

const isOfGroup = (area: string) => area.startsWith('community')

/** Whether the path is that of a deleted record that inbox items link to. */
export const isDeletedRecord = (database: Database, path: Path) => {
  const [area = ''] = path
  const depth = isOfGroup(area) || isNested(area) ? 3 : 2
  return Object.hasOwn(kindsByList, area) && path.length === depth && database.get(path) === null
}

/**
 * Removes the inbox items of deleted records. That an event was canceled is still news if a host deletes it
 * afterwards.
 */
export const removeItemsOfDeletedRecords: DatabaseTrigger = ({database}, paths) => {
  const inboxIds = paths.flatMap(path => {
    const [area = '', groupId = '', userId = ''] = path
    if (!isDeletedRecord(database, path)) return []
    const subject = path.slice(isOfGroup(area) ? 1 : -1).join('_')
    // If only the join request was approved, the new member's plan request is still unanswered.
    const isOpen = (kind: string) => kind === 'planRequest' && findMember(database, groupId, userId)
    return kindsByList[area]!.filter(kind => !isOpen(kind)).map(kind => `${kind}_${subject}`)
  })
  if (inboxIds.length === 0) return
  const stale = Object.keys(database.read<object>('inbox/notifications') ?? {})
    .flatMap(userId => inboxIds.map(inboxId => `inbox/notifications/${userId}/${inboxId}`))
    .filter(path => {
      const item = database.read<InboxNotification>(path)
      return item !== null && item.type !== 'Event_Canceled'
    })
  if (stale.length > 0) database.write(Object.fromEntries(stale.map(path => [path, null])))
}

/** The kinds of inbox items whose title is a name, by the list that has the named record. */
const kindsTitledByName: Readonly<Record<string, readonly string[]>> = {
  events: ['collab', 'event', 'payment'],
  threads: ['thread'],
  userSettings: ['member', 'planRequest', 'prospect'],
}
const typesWithOtherTitle: readonly unknown[] = ['Chat_NewMessage', 'Event_Reminder']

/** Whether the user may still see the record whose name changed. */
function canSeeName(database: Database, kind: string, id: string, userId: string) {
  if (kindsTitledByName.userSettings?.includes(kind)) return true
  const thread = kind === 'thread' && findThread(database, id)
  if (thread) return isReaderOf(database, id, thread)(userId)
  const event = readEvent(database, id)
  return event !== null && isEventFor(database, id, event, userId)
}

/** Updates the titles of inbox items after a person, an event or a topic was renamed. */
export const updateNamesInItems: DatabaseTrigger = ({database}, paths) => {
  const names = new Map<string, string>()
  const ids = new Set<string>()
  for (const path of paths) {
    const [area = ''] = path
    const kinds = kindsTitledByName[area]
    const depth = area === 'events' ? 3 : 2
    const [id, field = 'name'] = path.slice(depth - 1)
    if (!kinds || !id || !/name$/i.test(field)) continue
    const isPerson = area === 'userSettings'
    const record = path.slice(0, depth).join('/')
    const name = isPerson ? nameOf(database, id) : database.read<string>(`${record}/name`)
    if (!name) continue
    ids.add(id)
    for (const kind of kinds) names.set(`${kind} ${id}`, name)
  }
  if (names.size === 0) return
  const changes: Record<string, string> = {}
  for (const [userId, items] of Object.entries(readInboxes(database))) {
    for (const [inboxId, item] of Object.entries(items)) {
      const id = inboxId.slice(inboxId.lastIndexOf('_') + 1)
      // Skips the items about other records early, because this reads everybody's inbox.
      if (!ids.has(id)) continue
      const {imageAlt, title, type} = item
      const [kind = ''] = inboxId.split('_')
      const name = names.get(`${kind} ${id}`)
      if (!name || name === title || typesWithOtherTitle.includes(type)) continue
      if (!canSeeName(database, kind, id, userId)) continue
      const path = `inbox/notifications/${userId}/${inboxId}`
      changes[`${path}/title`] = name
      if (imageAlt === title) changes[`${path}/imageAlt`] = name
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** A device's push token belongs to the account that signed in there last. Removes it from the others. */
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

/** Ends push notifications and open connections of devices that were signed out remotely. */
export const registerSessionListener = (world: World) => {
  world.accounts.onSessionsEnded = userId => {
    world.database.write({[`userDevices/${userId}`]: null})
    world.emitRightsChanged()
  }
}

type Devices = Record<string, Record<string, {notificationToken?: string}>>

export const isKnownPushToken = ({database}: World, token: string) =>
  token !== '' &&
  Object.values(database.read<Devices>('userDevices') ?? {}).some(devices =>
    Object.values(devices).some(device => device.notificationToken === token),
  )
