import {defaultCutoffHours} from '../../../components/src/model/events/eventRecords.ts'
import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../database/Database.ts'
import {HOUR} from '../durations.ts'
import {describeForMail, describeForPush} from '../events/describeForMail.ts'
import {localTime} from '../events/localTime.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {findGroupForUser} from '../events/eventRights.ts'
import {pictureOfEvent} from '../events/notifyOfEvent.ts'
import {replaceInboxText} from '../notifications/inbox.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'

/** When the event charges users who register now; 0 means immediately. */
export const findBillingTime = (database: Database, event: EventRecord) => {
  const groupCutoff = database.read<number>(
    `communityProfiles/${event.communityId}/paidEventCutoffInHours`,
  )
  const cutoff =
    typeof event.billingCutoffHours === 'number' ? event.billingCutoffHours : groupCutoff
  return cutoff === -1 ? 0 : (event.timestamp ?? 0) - (cutoff || defaultCutoffHours) * HOUR
}

/** How long users can cancel at least after a notice. Covers a night or a day at work. */
const shortestNotice = 12 * HOUR

/**
 * Limits a cancellation deadline to the event's start, because users could otherwise attend and then get a
 * refund. Those who may not have read about a new date in time can still cancel afterwards.
 */
export const shortenCancellationPeriod = (deadline: number, {timestamp = 0}: EventRecord) =>
  Math.min(deadline, Math.max(timestamp, Date.now() + shortestNotice))

export type BillingNotice = {
  billedAt: number
  event: EventRecord
  /** `day` formats the billing time in the user's time zone. */
  toText: (day: (language: string) => string) => BilingualText
  userId: string
}

/** Formats a time in the user's time zone. */
export function createDayFormatter(
  database: Database,
  {event, userId}: Pick<BillingNotice, 'event' | 'userId'>,
  time: number,
) {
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

/** Replaces the notice with the former day in the user's Activity, without a push. */
export function correctBillingNotice({database}: World, notice: BillingNotice, formerDay: number) {
  const former = createDayFormatter(database, notice, formerDay)
  replaceInboxText(database, {
    inboxId: `payment_${notice.event.eventId}`,
    newText: notice.toText(createDayFormatter(database, notice, notice.billedAt)),
    userId: notice.userId,
    currentText: [former('en-US'), former('ja-JP')],
  })
}

export function notifyOfBilling(world: World, notice: BillingNotice) {
  const {billedAt, event, toText, userId} = notice
  const {eventId = '', name = ''} = event
  const communityId = findGroupForUser(world.database, event, userId)
  notifyPeople(world, {
    body: toText(createDayFormatter(world.database, notice, billedAt)),
    channelId: 'miscellaneousImportant',
    communityId,
    deepLink: ZorviLinks.Event_Details(communityId, eventId),
    inboxId: `payment_${eventId}`,
    inboxPicture: pictureOfEvent(event),
    isMailedTo: () => true,
    isVital: true,
    mailDetails: () => describeForMail(world.database, event, userId),
    notificationType: 'Event_Changed',
    pushDetails: () => describeForPush(world.database, event, userId),
    title: name,
    userIds: [userId],
  })
}
