import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import type {NotificationChannelId} from '../../../components/src/model/notifications/notificationChannels.ts'
import type {NotificationType} from '../../../components/src/model/notifications/NotificationType.ts'
import {withoutLinks, withoutMarks} from '../content/escapeText.ts'
import type {Database} from '../database/Database.ts'
import {hasLeftGroupOf} from '../events/eventRights.ts'
import {filterMailRecipients} from '../mailing/mailableMembers.ts'
import {hasBlocked} from '../records/blocks.ts'
import {displayName, hasSettings, readSettings} from '../records/people.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {wantsPush} from './notificationSwitches.ts'
import {countUnseen} from './badges.ts'

export type News = {
  body: string | BilingualText
  channelId: NotificationChannelId
  communityId?: string
  /** a path of the app */
  deepLink: string
  /** what it tells of: those who have left the group hear of its events only what they need */
  eventId?: string
  /** names the inbox item, as in "event_e1": news of one subject renew one item */
  inboxId?: string
  /** the inbox item's picture, and what stands there without one; by default the title */
  inboxPicture?: Pick<InboxNotification, 'imageAlt' | 'imageUri' | 'userId'>
  /** gets it by e-mail too */
  isMailedTo?: (userId: string) => boolean
  /** more lines for the e-mail, in the reader's language */
  mailDetails?: (userId: string) => readonly string[]
  /** would set out in vain without it, such as to the old place */
  isNeededBy?: (userId: string) => boolean
  /** waits in their Activity, without a push */
  isQuiet?: boolean
  /** the message that the news quotes, with which they go */
  messageId?: string
  notificationType: NotificationType
  /** hears nothing of their own doing */
  senderId?: string
  threadId?: string
  threadType?: string
  title: string | BilingualText
  userIds: readonly string[]
}

/** News in the words that its readers read. */
type WordedNews = News & {body: string; title: string}

/** The push service takes nothing large, in which the words stand twice; and news are short. */
const shorten = (text: string, longest: number) => {
  const letters = [...text]
  return letters.length > longest ? `${letters.slice(0, longest - 1).join('')}…` : text
}

export const shortenBody = (text: string) => shorten(text, 200)

/** As the phone's library draws it; messages of one chat gather in one notification there. */
const describe = (world: World, news: WordedNews, time: number) => {
  const {body, channelId, deepLink, notificationType, senderId, threadId, threadType} = news
  const title = shorten(news.title, 80)
  const id = `${threadId ?? news.inboxId ?? notificationType}-${time}`
  const name = senderId ? displayName(readSettings(world.database, senderId)) : title
  return {
    android: {
      channelId,
      groupId: threadId,
      pressAction: {id: 'default'},
      ...(threadId && {
        style: {
          group: true,
          messages: [{person: {name}, text: body, timestamp: time}],
          person: {name},
          title,
          // The library's number of the messaging style.
          type: 3,
        },
      }),
    },
    body,
    channelId,
    data: {channelId, deepLink, id, notificationType, threadType},
    id,
    ios: {threadId},
    title,
  }
}

type Device = {notificationToken?: string}

const isNeeded = ({isNeededBy, notificationType}: News, userId: string) =>
  notificationType === 'Event_Canceled' || isNeededBy?.(userId) === true

/** Of their own place people hear from nobody in particular. */
const isOfOwnPlace = ({channelId, senderId}: News) =>
  senderId === undefined && !channelId.endsWith('Reminder')

/** Whether they have left the group behind an event, and can do without this. */
function isPast(database: Database, news: News, userId: string) {
  const eventId = news.threadType === 'chatEvent' ? news.threadId : news.eventId
  return (
    eventId !== undefined &&
    !isOfOwnPlace(news) &&
    !isNeeded(news, userId) &&
    hasLeftGroupOf(database, eventId, userId)
  )
}

/**
 * Neither chats nor what people plan outside of groups bring news from whom somebody has blocked. What
 * a group's leaders announce does, and so does what keeps somebody from setting out in vain.
 */
const isUnwelcome = (database: Database, news: News, userId: string) => {
  const {communityId, notificationType, senderId, threadType} = news
  return (
    senderId !== undefined &&
    (!communityId || notificationType.startsWith('Chat_')) &&
    !isNeeded(news, userId) &&
    threadType !== 'announcement' &&
    hasBlocked(database, userId, senderId)
  )
}

/**
 * The one door through which every area tells people something. Lists that others keep, such as of those
 * who have paid for an event, also name people whose account is gone.
 */
export function notifyPeople(world: World, news: News) {
  const {database} = world
  const userIds = [...new Set(news.userIds)].filter(
    userId =>
      userId !== news.senderId &&
      hasSettings(database, userId) &&
      !isUnwelcome(database, news, userId),
  )
  for (const isJapanese of [false, true]) {
    const readers = userIds.filter(userId => readsJapanese(database, userId) === isJapanese)
    if (readers.length === 0) continue
    const body = shortenBody(inLanguage(news.body, isJapanese))
    tell(world, {...news, body, title: inLanguage(news.title, isJapanese), userIds: readers})
  }
}

function mail(world: World, news: WordedNews, userIds: string[]) {
  const {body, deepLink, isMailedTo, mailDetails = () => [], title} = news
  if (!isMailedTo) return
  const isUrgent = (userId: string) => isOfOwnPlace(news) || isNeeded(news, userId)
  const readers = filterMailRecipients(world, userIds.filter(isMailedTo), isUrgent)
  const compose = (userId: string) =>
    [
      ...[`${title}: ${body}`, ...mailDetails(userId)].map(withoutLinks),
      `${world.pageOrigin}${deepLink}`,
    ].join('\n')
  for (const [text, {length}] of Map.groupBy(readers, compose)) {
    world.sendMail(`${length} people`, text)
  }
}

function tell(world: World, news: WordedNews) {
  const {database} = world
  const {userIds} = news
  const now = Date.now()
  if (news.inboxId) {
    const item: InboxNotification = {
      // The inbox reads Markdown, which people write in messages; all else has names in it.
      body: news.notificationType === 'Chat_NewMessage' ? news.body : withoutMarks(news.body),
      deepLink: news.deepLink,
      lastModifiedAt: now,
      messageId: news.messageId,
      senderId: news.senderId,
      title: news.title,
      type: news.notificationType,
      ...(news.inboxPicture ?? {imageAlt: news.title}),
    }
    // Earlier news of the same subject may have had another picture.
    const fields = {imageUri: null, userId: null, ...item, lastReadAt: null}
    const places = userIds.map(userId => `inbox/notifications/${userId}/${news.inboxId}`)
    database.write(
      Object.fromEntries(
        places.map(path => [path, {...database.read<InboxNotification>(path), ...fields}]),
      ),
    )
  }
  if (news.isQuiet) return
  const reachable = userIds.filter(userId => !isPast(database, news, userId))
  mail(world, news, reachable)
  const hearing = reachable.filter(userId => wantsPush(database, userId, news))
  if (hearing.length === 0) return
  countUnseen(database, news, hearing)
  const data = {notification: JSON.stringify(describe(world, news, now))}
  for (const userId of hearing) {
    const devices = database.read<Record<string, Device>>(`userDevices/${userId}`) ?? {}
    for (const {notificationToken} of Object.values(devices)) {
      if (notificationToken) world.sendPush(notificationToken, {data})
    }
  }
  const names = hearing.map(userId => displayName(readSettings(database, userId)))
  world.print(`Notice to ${names.join(', ')}: ${news.title}: ${news.body}`)
}
