import type {InboxNotification} from '../../../components/src/model/notifications/inbox/inboxNotification.ts'
import type {NotificationChannelId} from '../../../components/src/model/notifications/notificationChannels.ts'
import type {NotificationType} from '../../../components/src/model/notifications/NotificationType.ts'
import {preventAutoLinks, escapeMarkdown} from '../content/escapeText.ts'
import type {Database} from '../database/Database.ts'
import {isInterested, readAnswer} from '../events/eventRecords.ts'
import {hasLeftGroupOf} from '../events/eventRights.ts'
import {filterMailRecipients} from '../mailing/mailableMembers.ts'
import {hasIntent} from '../payments/events/eventHolds.ts'
import {hasBlocked} from '../records/blocks.ts'
import {readPermissions} from '../records/membership.ts'
import {displayName, hasSettings, readSettings} from '../records/people.ts'
import {inLanguage, readsJapanese, type BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {wantsPush} from './notificationSwitches.ts'
import {addToBadges} from './badges.ts'

export type AppNotification = {
  body: string | BilingualText
  channelId: NotificationChannelId
  communityId?: string
  /** a path in the app */
  deepLink: string
  /** The event that it is about. People who have left its group are notified only of what matters to them. */
  eventId?: string
  /** The id of the inbox item, such as "event_e1". Later notifications with the same id replace the item. */
  inboxId?: string
  /** The inbox item's picture, and its alternative text, which is the title by default. */
  inboxPicture?: Pick<InboxNotification, 'imageAlt' | 'imageUri' | 'userId'>
  /** Who also gets an email. */
  isMailedTo?: (userId: string) => boolean
  /** Additional lines of the email, in the reader's language. */
  mailDetails?: (userId: string) => readonly string[]
  /**
   * Users for whom this returns true are notified even if they have left the event's group or blocked the
   * sender, such as attendees of an event that was moved.
   */
  isImportantTo?: (userId: string) => boolean
  /**
   * It costs readers money or their membership unless they act. People who get no push notifications are
   * e-mailed even if they have turned e-mails off.
   */
  isVital?: boolean
  /** Adds it to the inbox only, without a push. */
  isInboxOnly?: boolean
  /**
   * It is about money of the readers or their group. Like vital notifications, it is sent even if the daily limit
   * is reached.
   */
  isUnlimited?: boolean
  /** The quoted message. The inbox item is deleted with it. */
  messageId?: string
  notificationType: NotificationType
  /**
   * An additional line of the push, in the reader's language. The inbox item doesn't contain it, because it may
   * be read after further changes.
   */
  pushDetails?: (userId: string) => string
  /** Is not notified. */
  senderId?: string
  threadId?: string
  threadType?: string
  title: string | BilingualText
  userIds: readonly string[]
}

/** A notification in its readers' language. */
type LocalizedNotification = AppNotification & {body: string; title: string}

/** Shortens texts for pushes, which are limited to 4096 bytes and contain the text twice. */
export const shorten = (text: string, maxLength: number) => {
  const letters = [...text]
  return letters.length > maxLength ? `${letters.slice(0, maxLength - 1).join('')}…` : text
}

export const shortenBody = (text: string) => shorten(text, 200)

/** The notification as react-native-notify-kit expects it. Android groups the messages of one chat. */
const buildPush = (world: World, notification: LocalizedNotification, time: number) => {
  const {body, channelId, deepLink, notificationType, senderId, threadId, threadType} = notification
  const title = shorten(notification.title, 80)
  const id = `${threadId ?? notification.inboxId ?? notificationType}-${time}`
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
          // react-native-notify-kit's `AndroidStyle.MESSAGING`.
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

type Device = {notificationToken?: string; permissions?: {notifications?: string}}

const readDevices = (database: Database, userId: string) =>
  Object.values(database.read<Record<string, Device>>(`userDevices/${userId}`) ?? {})

/** Devices keep their token when the user turns off the app's notifications in the system settings. */
const showsPushes = ({notificationToken, permissions}: Device) =>
  Boolean(notificationToken) &&
  !['blocked', 'denied', 'unavailable'].includes(permissions?.notifications ?? '')

/** For `isMailedTo`: users whom a push can't reach. */
export const hasNoPushes =
  ({database}: World) =>
  (userId: string) =>
    !readDevices(database, userId).some(showsPushes)

const isImportantFor = ({isImportantTo, notificationType}: AppNotification, userId: string) =>
  notificationType === 'Event_Canceled' || isImportantTo?.(userId) === true

/** Notifications about the user's own registration have no sender. */
const isAboutOwnRegistration = ({channelId, senderId}: AppNotification) =>
  senderId === undefined && !channelId.endsWith('Reminder')

/** Whether the notification is about an event whose group the user has left, and isn't important to them. */
function isAboutFormerGroup(database: Database, notification: AppNotification, userId: string) {
  const eventId =
    notification.threadType === 'chatEvent' ? notification.threadId : notification.eventId
  return (
    eventId !== undefined &&
    !isAboutOwnRegistration(notification) &&
    !isImportantFor(notification, userId) &&
    hasLeftGroupOf(database, eventId, userId)
  )
}

/**
 * Whether the user has blocked the sender. Chats, invitations to host an event, and events that the user isn't
 * coming to send nothing from blocked people, and neither do personal events. Announcements and events of a
 * group's leaders, and important changes of events, are sent anyway.
 */
const isFromBlockedSender = (database: Database, notification: AppNotification, userId: string) => {
  const {communityId, eventId = '', notificationType, senderId, threadType} = notification
  return (
    senderId !== undefined &&
    (!communityId ||
      /^(Chat_|Event_CollabInvite)/.test(notificationType) ||
      (/^Event_(NewEvent|Changed)$/.test(notificationType) &&
        !isInterested(readAnswer(database, eventId, userId)) &&
        !readPermissions(database, communityId, senderId).admin)) &&
    !isImportantFor(notification, userId) &&
    threadType !== 'announcement' &&
    hasBlocked(database, userId, senderId)
  )
}

/**
 * Counts a notification that a request causes to another user. Returns false if the requesting user has reached
 * the limit for this reader: they can invite people, or add them to events and remove them, any number of times.
 * If the sender is another user, such as a new member whom a leader has approved, they are counted separately.
 */
function consumeLimit(
  {database, journal: {userId: causerId}, rateLimiter}: World,
  {eventId, isUnlimited, isVital, notificationType, senderId = causerId}: AppNotification,
  userId: string,
) {
  const isExempt = isUnlimited || isVital || notificationType === 'Chat_NewMessage'
  if (isExempt || causerId === undefined || causerId === userId) return true
  // Counts events for which the reader pays separately: other news can't hide that one of them moves.
  const paidEvent = eventId && hasIntent(database, eventId, userId) ? ` ${eventId}` : ''
  return rateLimiter.consume(
    'notificationsToOnePerson',
    `${causerId} ${senderId} ${userId}${paidEvent}`,
  )
}

/**
 * Sends a notification: to the inbox, and by push and email as the users' settings allow. All areas use it.
 * `userIds` may include deleted accounts, such as those of paid attendees.
 */
export function notifyPeople(world: World, notification: AppNotification) {
  const {database} = world
  const userIds = [...new Set(notification.userIds)].filter(
    userId =>
      userId !== notification.senderId &&
      hasSettings(database, userId) &&
      !isFromBlockedSender(database, notification, userId),
  )
  for (const isJapanese of [false, true]) {
    const readers = userIds.filter(userId => readsJapanese(database, userId) === isJapanese)
    if (readers.length === 0) continue
    const body = shortenBody(inLanguage(notification.body, isJapanese))
    deliver(world, {
      ...notification,
      body,
      title: inLanguage(notification.title, isJapanese),
      userIds: readers,
    })
  }
}

function sendMails(world: World, notification: LocalizedNotification, userIds: string[]) {
  const {body, deepLink, isMailedTo, isVital, mailDetails = () => [], title} = notification
  if (!isMailedTo) return
  const isUrgent = (userId: string) =>
    isAboutOwnRegistration(notification) || isImportantFor(notification, userId)
  const readers = filterMailRecipients(world, userIds.filter(isMailedTo), {
    ignoresSwitch: userId => isVital === true && hasNoPushes(world)(userId),
    isUrgent,
  })
  const compose = (userId: string) =>
    [
      ...[`${title}: ${body}`, ...mailDetails(userId)].map(preventAutoLinks),
      `${world.pageOrigin}${deepLink}`,
    ].join('\n')
  for (const [text, {length}] of Map.groupBy(readers, compose)) {
    world.sendMail(`${length} people`, text)
  }
}

function deliver(world: World, notification: LocalizedNotification) {
  const {database} = world
  const {userIds} = notification
  const now = Date.now()
  if (notification.inboxId) {
    const item: InboxNotification = {
      // The inbox shows messages as they were typed, and all other texts as Markdown. Those contain names, which
      // must not be formatted. An address that was cut off doesn't become a link.
      body:
        notification.notificationType === 'Chat_NewMessage'
          ? notification.body.replace(/\S+…$/, preventAutoLinks)
          : escapeMarkdown(notification.body),
      deepLink: notification.deepLink,
      lastModifiedAt: now,
      messageId: notification.messageId,
      senderId: notification.senderId,
      title: notification.title,
      type: notification.notificationType,
      ...(notification.inboxPicture ?? {imageAlt: notification.title}),
    }
    // The earlier item with this id may have had another picture.
    const fields = {imageUri: null, userId: null, ...item, lastReadAt: null}
    const itemPaths = userIds.map(userId => `inbox/notifications/${userId}/${notification.inboxId}`)
    database.write(
      Object.fromEntries(
        itemPaths.map(path => [path, {...database.read<InboxNotification>(path), ...fields}]),
      ),
    )
  }
  if (notification.isInboxOnly) return
  const reachable = userIds.filter(
    userId =>
      !isAboutFormerGroup(database, notification, userId) &&
      consumeLimit(world, notification, userId),
  )
  sendMails(world, notification, reachable)
  const pushRecipients = reachable.filter(userId => wantsPush(database, userId, notification))
  if (pushRecipients.length === 0) return
  addToBadges(database, notification, pushRecipients)
  const {pushDetails = () => ''} = notification
  for (const [details, readers] of Map.groupBy(pushRecipients, pushDetails)) {
    const body = shortenBody([notification.body, details].filter(Boolean).join('\n'))
    const data = {notification: JSON.stringify(buildPush(world, {...notification, body}, now))}
    for (const userId of readers) {
      for (const {notificationToken} of readDevices(database, userId)) {
        if (notificationToken) world.sendPush(notificationToken, {data})
      }
    }
    const names = readers.map(userId => displayName(readSettings(database, userId)))
    world.print(`Notice to ${names.join(', ')}: ${notification.title}: ${body}`)
  }
}
