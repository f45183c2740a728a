import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../database/Database.ts'
import {DAY, HOUR} from '../durations.ts'
import {localTime} from '../events/clock.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {pictureOfEvent} from '../events/notifyOfEvent.ts'
import {rewordNews} from '../notifications/inbox.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'

/** When the event charges whoever registers now: twelve hours before it where nothing is set, or at once. */
export const findBillingTime = (database: Database, event: EventRecord) => {
  const ofGroup = database.read<number>(
    `communityProfiles/${event.communityId}/paidEventCutoffInHours`,
  )
  const cutoff = typeof event.billingCutoffHours === 'number' ? event.billingCutoffHours : ofGroup
  return cutoff === -1 ? 0 : (event.timestamp ?? 0) - (cutoff || 12) * HOUR
}

/**
 * Until when a guest was told that they may cancel, as far as the event allows: one that was moved to an
 * earlier day charges at its start. Nobody has less than a day to think about it.
 */
export const shortenCancellationPeriod = (toldDay: number, {timestamp = 0}: EventRecord) =>
  Math.min(toldDay, Math.max(timestamp, Date.now() + DAY))

export type BillingNews = {
  billedAt: number
  event: EventRecord
  /** with the day in the reader's own time */
  say: (day: (language: string) => string) => BilingualText
  userId: string
}

/** A day in the reader's own time. */
function createDayFormatter(database: Database, {event, userId}: BillingNews, time: number) {
  const zone = zoneOfReader(database, userId) ?? event.timezone ?? 'UTC'
  return (language: string) =>
    localTime(time, zone).toLocaleString(language, {
      day: 'numeric',
      hour: 'numeric',
      minute: '2-digit',
      month: 'short',
      timeZoneName: 'short',
      weekday: 'short',
    })
}

/** The news in their Activity that name the former day say this instead; nobody is told anew. */
export function correctBillingNotice({database}: World, news: BillingNews, formerDay: number) {
  const former = createDayFormatter(database, news, formerDay)
  rewordNews(database, {
    inboxId: `payment_${news.event.eventId}`,
    told: news.say(createDayFormatter(database, news, news.billedAt)),
    userId: news.userId,
    words: [former('en-US'), former('ja-JP')],
  })
}

export function notifyOfBilling(world: World, news: BillingNews) {
  const {billedAt, event, say, userId} = news
  const {communityId = '', eventId = '', name = ''} = event
  notifyPeople(world, {
    body: say(createDayFormatter(world.database, news, billedAt)),
    channelId: 'eventsUpdated',
    communityId,
    deepLink: ZorviLinks.Event_Details(communityId, eventId),
    inboxId: `payment_${eventId}`,
    inboxPicture: pictureOfEvent(event),
    notificationType: 'Event_Changed',
    title: name,
    userIds: [userId],
  })
}
