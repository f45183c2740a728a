import type {Database, Path} from '../database/Database.ts'
import {readAnswer} from '../events/eventRecords.ts'
import type {DatabaseTrigger} from '../World.ts'
import {isGone} from './inbox.ts'

/** A group's tabs by the visits that empty their badges. */
const tabOfVisit: Readonly<Record<string, string>> = {
  BenefitsScreen: 'benefits',
  EventsScreen: 'events',
  MembersScreen: 'members',
  TopicsScreen: 'topics',
}
const tabs = Object.values(tabOfVisit)

type Subjects = Record<string, true | null>

const allTabs = 'communityBottomNavBadges'
const tabBadge = (groupId: string, tab: string) => `${allTabs}/${groupId}/${tab}`

/** Behind each badge stand the subjects that it counts; answers what to write. */
function changeSubjects(database: Database, userId: string, badge: string, changes: Subjects) {
  const path = `unseenNews/${userId}/${badge}`
  const subjects = {...database.read<Subjects>(path), ...changes}
  const count = Object.values(subjects).filter(Boolean).length
  return {
    ...Object.fromEntries(Object.entries(changes).map(([id, value]) => [`${path}/${id}`, value])),
    [`inAppBadges/${userId}/${badge}`]: count || null,
  }
}

const forget = (database: Database, userId: string, badge: string) => {
  const subjects = database.read<Subjects>(`unseenNews/${userId}/${badge}`)
  if (!subjects) return
  const gone = Object.keys(subjects).map(id => [id, null])
  database.write(changeSubjects(database, userId, badge, Object.fromEntries(gone)))
}

type News = {channelId: string; deepLink: string; threadId?: string}

/** Counts news where its link leads. A chat counts once, in the tab that lists it. */
export function countUnseen(
  database: Database,
  {channelId, deepLink, threadId}: News,
  userIds: readonly string[],
) {
  // What somebody is reminded of they have seen.
  if (channelId.endsWith('Reminder')) return
  const [, place = '', ...ids] = deepLink.split('/')
  const [groupId = '', subjectId = ''] = place === 'event' ? ['', ...ids] : ids
  const tab = threadId ? 'topics' : place
  const changes: Record<string, unknown> = {}
  for (const userId of userIds) {
    const isMember = database.read(`userSettings/${userId}/communities/${groupId}`) !== null
    if (groupId && subjectId && tabs.includes(tab) && isMember) {
      const badge = tabBadge(groupId, tab)
      Object.assign(
        changes,
        changeSubjects(database, userId, badge, {[threadId ?? subjectId]: true}),
      )
      changes[`inAppBadges/${userId}/communityLastActivity/${groupId}`] = Date.now()
    }
    const isEvent = !threadId && (place === 'event' || place === 'events')
    const {going = 'no'} = (isEvent && readAnswer(database, subjectId, userId)) || {}
    if (going !== 'no') {
      Object.assign(changes, changeSubjects(database, userId, 'myEvents', {[subjectId]: true}))
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

const forgetChat = (database: Database, userId: string, threadId: string) => {
  const groups = database.read<Record<string, {topics?: Subjects}>>(
    `unseenNews/${userId}/${allTabs}`,
  )
  for (const [groupId, {topics}] of Object.entries(groups ?? {})) {
    if (topics?.[threadId]) {
      const badge = tabBadge(groupId, 'topics')
      database.write(changeSubjects(database, userId, badge, {[threadId]: null}))
    }
  }
}

/** The tab that counts news of a record. */
const tabOfRecord: Readonly<Record<string, string>> = {
  benefits: 'benefits',
  communityMembers: 'members',
  communityProspects: 'members',
  events: 'events',
  threads: 'topics',
}

/** Whoever is let in stays news, though their request is gone. */
const isForgotten = (database: Database, path: Path) => {
  const [area = '', ...ids] = path
  if (!tabOfRecord[area] || !isGone(database, path)) return false
  const people = ['communityMembers', 'communityProspects']
  return !people.includes(area) || people.every(other => database.get([other, ...ids]) === null)
}

type Unseen = {
  communityBottomNavBadges?: Record<string, Record<string, Subjects>>
  myEvents?: Subjects
}

/** What is no more is no news: nobody would find what the badge counts. */
const forgetGone = (database: Database, gone: readonly Path[]) => {
  const changes: Record<string, unknown> = {}
  for (const [userId, unseen] of Object.entries(
    database.read<Record<string, Unseen>>('unseenNews') ?? {},
  )) {
    const lost: Record<string, Subjects> = {}
    for (const [area = '', place, ...rest] of gone) {
      const tab = tabOfRecord[area] ?? ''
      const id = rest.at(-1) ?? place ?? ''
      for (const [groupId, counted] of Object.entries(unseen[allTabs] ?? {})) {
        // Whoever has left one group may be new in another.
        if (!counted[tab]?.[id] || (tab === 'members' && groupId !== place)) continue
        const badge = tabBadge(groupId, tab)
        lost[badge] = {...lost[badge], [id]: null}
      }
      if (area === 'events' && unseen.myEvents?.[id]) lost.myEvents = {...lost.myEvents, [id]: null}
    }
    for (const [badge, subjects] of Object.entries(lost)) {
      Object.assign(changes, changeSubjects(database, userId, badge, subjects))
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** What is canceled is nothing new to come to. */
export const clearUnseenEvent = (database: Database, eventId: string) =>
  forgetGone(database, [['events', 'v2', eventId]])

/** Where it stands how far somebody has read: elsewhere people choose the names in a path themselves. */
const readStates: readonly unknown[] = ['threadState', 'userChatState']

/** Whoever looks at a screen, or reads a chat, has no more news there. */
export const onScreensVisited: DatabaseTrigger = ({database}, paths) => {
  const gone = paths.filter(path => isForgotten(database, path))
  if (gone.length > 0) forgetGone(database, gone)
  for (const path of paths) {
    const [area, userId = '', place = '', visit = ''] = path
    if (area === 'userImpressions' && place === 'MyEventsScreen') {
      forget(database, userId, 'myEvents')
    } else if (area === 'userImpressionsByCommunity' && place) {
      database.write({[`inAppBadges/${userId}/communityLastActivity/${place}`]: null})
      const tab = tabOfVisit[visit]
      if (tab) forget(database, userId, tabBadge(place, tab))
    } else if (readStates.includes(area) && path.at(-1) === 'lastReadTimestamp') {
      const [threadId = '', readerId = ''] = path.slice(0, -1).toReversed()
      forgetChat(database, area === 'threadState' ? userId : readerId, threadId)
    }
  }
}
