import type {Database, Path} from '../database/Database.ts'
import {isInterested, readAnswer} from '../events/eventRecords.ts'
import type {DatabaseTrigger} from '../World.ts'
import {isDeletedRecord} from './inbox.ts'

/** A group's tabs, by the screen whose visit clears their badge. */
const tabByScreen: Readonly<Record<string, string>> = {
  BenefitsScreen: 'benefits',
  EventsScreen: 'events',
  MembersScreen: 'members',
  TopicsScreen: 'topics',
}
const tabs = Object.values(tabByScreen)

type Subjects = Record<string, true | null>

const allTabs = 'communityBottomNavBadges'
const tabBadge = (groupId: string, tab: string) => `${allTabs}/${groupId}/${tab}`

/** Returns the changes that add items to a badge or remove them, and update its number. */
function buildBadgeChanges(database: Database, userId: string, badge: string, changes: Subjects) {
  const path = `unseenNews/${userId}/${badge}`
  const subjects = {...database.read<Subjects>(path), ...changes}
  const count = Object.values(subjects).filter(Boolean).length
  return {
    ...Object.fromEntries(Object.entries(changes).map(([id, value]) => [`${path}/${id}`, value])),
    [`inAppBadges/${userId}/${badge}`]: count || null,
  }
}

const clearBadge = (database: Database, userId: string, badge: string) => {
  const subjects = database.read<Subjects>(`unseenNews/${userId}/${badge}`)
  if (!subjects) return
  const clearedSubjects = Object.keys(subjects).map(id => [id, null])
  database.write(buildBadgeChanges(database, userId, badge, Object.fromEntries(clearedSubjects)))
}

type CountedNotification = {channelId: string; deepLink: string; threadId?: string}

/**
 * Adds a notification to the badge of the tab that it links to. A chat counts once, in the tab that lists it.
 */
export function addToBadges(
  database: Database,
  {channelId, deepLink, threadId}: CountedNotification,
  userIds: readonly string[],
) {
  // Reminders are about events that the user has already seen.
  if (channelId.endsWith('Reminder')) return
  const [, section = '', ...ids] = deepLink.split('/')
  const [groupId = '', subjectId = ''] = section === 'event' ? ['', ...ids] : ids
  const tab = threadId ? 'topics' : section
  const changes: Record<string, unknown> = {}
  for (const userId of userIds) {
    const isMember = database.read(`userSettings/${userId}/communities/${groupId}`) !== null
    if (groupId && subjectId && tabs.includes(tab) && isMember) {
      const badge = tabBadge(groupId, tab)
      Object.assign(
        changes,
        buildBadgeChanges(database, userId, badge, {[threadId ?? subjectId]: true}),
      )
      changes[`inAppBadges/${userId}/communityLastActivity/${groupId}`] = Date.now()
    }
    const isEvent = !threadId && (section === 'event' || section === 'events')
    const answer = isEvent ? readAnswer(database, subjectId, userId) : null
    // Members find invitations in their group's tab, and "My events" lists only those from elsewhere.
    if (isInterested(answer) || (answer?.going === 'invited' && !isMember)) {
      Object.assign(changes, buildBadgeChanges(database, userId, 'myEvents', {[subjectId]: true}))
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

const removeChatFromBadges = (database: Database, userId: string, threadId: string) => {
  const groups = database.read<Record<string, {topics?: Subjects}>>(
    `unseenNews/${userId}/${allTabs}`,
  )
  for (const [groupId, {topics}] of Object.entries(groups ?? {})) {
    if (topics?.[threadId]) {
      const badge = tabBadge(groupId, 'topics')
      database.write(buildBadgeChanges(database, userId, badge, {[threadId]: null}))
    }
  }
}

/** Removes events in which the user no longer takes part from “My events”, and chats that they have left. */
const removeLeftFromBadges = (database: Database, path: Path) => {
  const [area, first = '', second = '', userId = ''] = path
  if (!userId) return
  if (area === 'eventAttendance') {
    const {going = 'no', hosting} = readAnswer(database, second, userId) ?? {}
    const isCounted = database.read(`unseenNews/${userId}/myEvents/${second}`) !== null
    if (isCounted && going === 'no' && !hosting) {
      database.write(buildBadgeChanges(database, userId, 'myEvents', {[second]: null}))
    }
  } else if ((area === 'chatMembers' || area === 'threadMembers') && database.get(path) === null) {
    removeChatFromBadges(database, userId, area === 'chatMembers' ? first : second)
  }
}

/** Removes the badges of groups in the drawer when none of their tabs has one. */
const removeEmptyGroupBadges = (database: Database, paths: readonly Path[]) => {
  const emptyGroups = paths.flatMap(path => {
    const [area, userId = '', badge, groupId = ''] = path
    if (area !== 'inAppBadges' || badge !== allTabs || database.get(path) !== null) return []
    const activity = `inAppBadges/${userId}/communityLastActivity/${groupId}`
    const hasTabBadge = database.read(`inAppBadges/${userId}/${allTabs}/${groupId}`) !== null
    return hasTabBadge || database.read(activity) === null ? [] : [[activity, null]]
  })
  if (emptyGroups.length > 0) database.write(Object.fromEntries(emptyGroups))
}

/** The tab that counts notifications about a record, by the record's list. */
const tabByRecord: Readonly<Record<string, string>> = {
  benefits: 'benefits',
  communityMembers: 'members',
  communityProspects: 'members',
  events: 'events',
  threads: 'topics',
}

/**
 * Whether a deleted record no longer counts. When a join request is approved, the request is deleted but the
 * person still counts, as a new member.
 */
const isRemovedFromBadges = (database: Database, path: Path) => {
  const [area = '', ...ids] = path
  if (!tabByRecord[area] || !isDeletedRecord(database, path)) return false
  const people = ['communityMembers', 'communityProspects']
  return !people.includes(area) || people.every(other => database.get([other, ...ids]) === null)
}

type Unseen = {
  communityBottomNavBadges?: Record<string, Record<string, Subjects>>
  myEvents?: Subjects
}

/**
 * Removes records from the badges of all users, or of the given ones. Users can't open deleted records to clear
 * the badge.
 */
const removeFromBadges = (
  database: Database,
  paths: readonly Path[],
  userIds = Object.keys(database.read<object>('unseenNews') ?? {}),
) => {
  const changes: Record<string, unknown> = {}
  for (const userId of userIds) {
    const unseen = database.read<Unseen>(`unseenNews/${userId}`) ?? {}
    const removed: Record<string, Subjects> = {}
    for (const [area = '', first, ...rest] of paths) {
      const tab = tabByRecord[area] ?? ''
      const id = rest.at(-1) ?? first ?? ''
      for (const [groupId, counted] of Object.entries(unseen[allTabs] ?? {})) {
        // A person who has left one group may be new in another.
        if (!counted[tab]?.[id] || (tab === 'members' && groupId !== first)) continue
        const badge = tabBadge(groupId, tab)
        removed[badge] = {...removed[badge], [id]: null}
      }
      if (area === 'events' && unseen.myEvents?.[id])
        removed.myEvents = {...removed.myEvents, [id]: null}
    }
    for (const [badge, subjects] of Object.entries(removed)) {
      Object.assign(changes, buildBadgeChanges(database, userId, badge, subjects))
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

const listByItem: Readonly<Record<string, string>> = {benefit: 'benefits', event: 'events'}

/** Removes an event or a benefit from the user's badges when its inbox item is marked as read. */
const removeReadFromBadges = (database: Database, userId: string, inboxId: string) => {
  const [kind = '', id = ''] = inboxId.split(/_(.*)/s)
  const list = listByItem[kind]
  if (list) removeFromBadges(database, [[list, id]], [userId])
}

/** Removes a canceled event from the badges. */
export const removeEventFromBadges = (database: Database, eventId: string) =>
  removeFromBadges(database, [['events', 'v2', eventId]])

/**
 * Only these lists record when a user has read a chat. In others, clients could write a `lastReadTimestamp`
 * below any name.
 */
const readStates: readonly unknown[] = ['threadState', 'userChatState']

/**
 * Clears the badge of a screen when the user visits it. Removes what they have read, and deleted records.
 */
export const updateBadges: DatabaseTrigger = ({database}, paths) => {
  const deletedPaths = paths.filter(path => isRemovedFromBadges(database, path))
  if (deletedPaths.length > 0) removeFromBadges(database, deletedPaths)
  removeEmptyGroupBadges(database, paths)
  for (const path of paths) {
    const [area, userId = '', screenOrGroup = '', visit = ''] = path
    removeLeftFromBadges(database, path)
    if (area === 'userImpressions' && screenOrGroup === 'MyEventsScreen') {
      clearBadge(database, userId, 'myEvents')
    } else if (area === 'userImpressionsByCommunity' && screenOrGroup) {
      database.write({[`inAppBadges/${userId}/communityLastActivity/${screenOrGroup}`]: null})
      const tab = tabByScreen[visit]
      if (tab) clearBadge(database, userId, tabBadge(screenOrGroup, tab))
    } else if (area === 'inbox' && path.at(-1) === 'lastReadAt') {
      const [inboxId = '', readerId = ''] = path.slice(0, -1).toReversed()
      removeReadFromBadges(database, readerId, inboxId)
    } else if (readStates.includes(area) && path.at(-1) === 'lastReadTimestamp') {
      const [threadId = '', readerId = ''] = path.slice(0, -1).toReversed()
      removeChatFromBadges(database, area === 'threadState' ? userId : readerId, threadId)
    }
  }
}
