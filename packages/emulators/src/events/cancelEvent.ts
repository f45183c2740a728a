import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {removeCanceledEventItems} from '../notifications/inbox.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {removeEventFromBadges} from '../notifications/badges.ts'
import {readGroup} from '../records/groups.ts'
import {getsRefund, isUnpaidPlace} from '../payments/events/eventHolds.ts'
import type {World} from '../World.ts'
import {describeForMail, describeForPush} from './describeForMail.ts'
import {hasEnded, hostingGroupIds, readAttendance} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {isEventFor} from './eventRights.ts'
import {saveEvent} from './saveEvent.ts'
import {sendEventNotification, pictureOfEvent} from './notifyOfEvent.ts'

const canceled = ['This event was canceled', 'このイベントは中止になりました'] as const

/** The texts by kind of reader. Attendees get a push even if they have muted the group. */
const notices = {
  attendee: {body: canceled, channelId: 'miscellaneousImportant'},
  other: {body: canceled, channelId: 'eventsUpdated'},
  refunded: {
    body: [
      'This event was canceled. Your payment is refunded.',
      'このイベントは中止になりました。お支払いいただいた金額は返金されます。',
    ],
    channelId: 'miscellaneousImportant',
    isUnlimited: true,
  },
  unpaid: {
    body: [
      'This event was canceled. You won’t be charged.',
      'このイベントは中止になりました。料金は請求されません。',
    ],
    channelId: 'miscellaneousImportant',
    isUnlimited: true,
  },
} as const

/** Groups the users who are notified of the cancellation by their notice. */
function groupReaders({database}: World, event: EventRecord, eventId: string) {
  const attendance = readAttendance(database, eventId)
  const isRefunded = (userId: string) => getsRefund(database, {...event, eventId}, userId)
  const hasDeclined = (userId: string) => ['', 'no'].includes(attendance[userId]?.going ?? '')
  const attendeeIds = Object.keys(attendance).filter(
    userId =>
      // Includes people who can no longer see the event, such as former members.
      isRefunded(userId) || (!hasDeclined(userId) && isEventFor(database, eventId, event, userId)),
  )
  // The leaders of the groups that have agreed to host the event may not attend it themselves.
  const partnerLeaderIds = hostingGroupIds(event)
    .filter(groupId => groupId !== event.communityId)
    .flatMap(groupId => Object.keys(readGroup(database, groupId)?.leadUserIds ?? {}))
  return Map.groupBy(new Set([...attendeeIds, ...partnerLeaderIds]), userId => {
    if (isRefunded(userId)) return notices.refunded
    if (isUnpaidPlace(database, eventId, userId)) return notices.unpaid
    return attendance[userId]?.going === 'yes' ? notices.attendee : notices.other
  })
}

/** Cancels an event, and notifies attendees of it and of their refunds. */
export function cancelEvent(world: World, event: EventRecord, eventId: string, senderId: string) {
  const readers = groupReaders(world, event, eventId)
  saveEvent(world.database, eventId, {...event, canceled: true})
  removeCanceledEventItems(world.database, eventId)
  removeEventFromBadges(world.database, eventId)
  for (const [notice, userIds] of readers) {
    sendEventNotification(
      world,
      {...event, eventId},
      {
        ...notice,
        isMailedTo: () => true,
        notificationType: 'Event_Canceled',
        senderId,
        userIds,
      },
    )
  }
}

/**
 * Deletes an event. People who get a refund are notified with a link to their payments. If the event was
 * still to come, the other attendees are notified too.
 */
export function deleteEvent(world: World, event: EventRecord, eventId: string, senderId: string) {
  const isUpcoming = !event.canceled && !event.isDraft && !hasEnded(event)
  const readers = [...groupReaders(world, event, eventId)].filter(
    ([notice]) => isUpcoming || notice === notices.refunded,
  )
  // Read before the answers are deleted: they decide who may see the details.
  const details = new Map(
    readers.flatMap(([, userIds]) =>
      userIds.map(userId => [
        userId,
        {
          mail: describeForMail(world.database, {...event, eventId}, userId),
          push: describeForPush(world.database, {...event, eventId}, userId),
        },
      ]),
    ),
  )
  saveEvent(world.database, eventId, null)
  for (const [notice, userIds] of readers) {
    notifyPeople(world, {
      ...notice,
      communityId: event.communityId,
      deepLink:
        notice === notices.refunded ? ZorviLinks.MyAccount_Payments() : ZorviLinks.MyEvents(),
      // Inbox items with the id `event_…` are deleted with the event.
      inboxId: `payment_${eventId}`,
      inboxPicture: pictureOfEvent(event),
      isMailedTo: () => true,
      mailDetails: userId => details.get(userId)?.mail ?? [],
      notificationType: 'Event_Canceled',
      pushDetails: userId => details.get(userId)?.push ?? '',
      senderId,
      title: event.name ?? '',
      userIds,
    })
  }
}
