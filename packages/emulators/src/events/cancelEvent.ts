import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {removeCanceledEventItems} from '../notifications/inbox.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {removeEventFromBadges} from '../notifications/badges.ts'
import {readGroup} from '../records/groups.ts'
import {getsRefund, isUnpaidPlace} from '../payments/events/eventHolds.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {describeForMail, describeForPush} from './describeForMail.ts'
import {hasEnded, hostingGroupIds, readAttendance} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {isEventFor} from './eventRights.ts'
import {saveEvent} from './saveEvent.ts'
import {sendEventNotification, pictureOfEvent} from './notifyOfEvent.ts'

const canceledAndRefunded = [
  'This event was canceled. Your payment is refunded.',
  'このイベントは中止になりました。お支払いいただいた金額は返金されます。',
] as const

const canceledBeforeCharge = [
  'This event was canceled. You won’t be charged.',
  'このイベントは中止になりました。料金は請求されません。',
] as const

const canceledWithoutRefund = ['This event was canceled', 'このイベントは中止になりました'] as const

const listRefunded = ({database}: World, event: EventRecord, eventId: string) =>
  Object.keys(readAttendance(database, eventId)).filter(userId =>
    getsRefund(database, {...event, eventId}, userId),
  )

const listNotDeclined = ({database}: World, event: EventRecord, eventId: string) =>
  Object.entries(readAttendance(database, eventId))
    .filter(([, {going}]) => going && going !== 'no')
    .map(([userId]) => userId)
    .filter(userId => isEventFor(database, eventId, event, userId))

/** The leaders of the groups that have agreed to host the event. They may not attend it themselves. */
const listPartnerLeaders = ({database}: World, event: EventRecord) =>
  hostingGroupIds(event)
    .filter(groupId => groupId !== event.communityId)
    .flatMap(groupId => Object.keys(readGroup(database, groupId)?.leadUserIds ?? {}))

/** Attendees who were told that they will be charged later. */
const listUnpaid = ({database}: World, eventId: string) =>
  Object.keys(readAttendance(database, eventId)).filter(userId =>
    isUnpaidPlace(database, eventId, userId),
  )

/** Cancels an event, and notifies attendees of it and of their refunds. */
export function cancelEvent(world: World, event: EventRecord, eventId: string, senderId: string) {
  const refunded = listRefunded(world, event, eventId)
  const unpaid = listUnpaid(world, eventId)
  saveEvent(world.database, eventId, {...event, canceled: true})
  removeCanceledEventItems(world.database, eventId)
  removeEventFromBadges(world.database, eventId)
  const others = [
    ...listNotDeclined(world, event, eventId),
    ...listPartnerLeaders(world, event),
  ].filter(userId => !refunded.includes(userId))
  const notify = (body: BilingualText, userIds: string[]) =>
    sendEventNotification(
      world,
      {...event, eventId},
      {
        body,
        channelId: 'miscellaneousImportant',
        isMailedTo: () => true,
        isUnlimited: body !== canceledWithoutRefund,
        notificationType: 'Event_Canceled',
        senderId,
        userIds,
      },
    )
  // Includes people who can no longer see the event, such as former members.
  notify(canceledAndRefunded, refunded)
  notify(
    canceledBeforeCharge,
    others.filter(userId => unpaid.includes(userId)),
  )
  notify(
    canceledWithoutRefund,
    others.filter(userId => !unpaid.includes(userId)),
  )
}

/**
 * Deletes an event. People who get a refund are notified with a link to their payments. If the event was
 * still to come, the other attendees are notified too.
 */
export function deleteEvent(world: World, event: EventRecord, eventId: string, senderId: string) {
  const refunded = listRefunded(world, event, eventId)
  const unpaid = listUnpaid(world, eventId)
  const isUpcoming = !event.canceled && !event.isDraft && !hasEnded(event)
  const others = [
    ...listNotDeclined(world, event, eventId),
    ...listPartnerLeaders(world, event),
  ].filter(userId => isUpcoming && !refunded.includes(userId))
  // Read before the answers are deleted: they decide who may see the details.
  const details = new Map(
    [...refunded, ...others].map(userId => [
      userId,
      {
        mail: describeForMail(world.database, {...event, eventId}, userId),
        push: describeForPush(world.database, {...event, eventId}, userId),
      },
    ]),
  )
  saveEvent(world.database, eventId, null)
  const notification = {
    channelId: 'miscellaneousImportant',
    communityId: event.communityId,
    // Inbox items with the id `event_…` are deleted with the event.
    inboxId: `payment_${eventId}`,
    inboxPicture: pictureOfEvent(event),
    isMailedTo: () => true,
    mailDetails: (userId: string) => details.get(userId)?.mail ?? [],
    notificationType: 'Event_Canceled',
    pushDetails: (userId: string) => details.get(userId)?.push ?? '',
    senderId,
    title: event.name ?? '',
  } as const
  notifyPeople(world, {
    ...notification,
    body: canceledAndRefunded,
    deepLink: ZorviLinks.MyAccount_Payments(),
    isUnlimited: true,
    userIds: refunded,
  })
  notifyPeople(world, {
    ...notification,
    body: canceledBeforeCharge,
    deepLink: ZorviLinks.MyEvents(),
    isUnlimited: true,
    userIds: others.filter(userId => unpaid.includes(userId)),
  })
  notifyPeople(world, {
    ...notification,
    body: canceledWithoutRefund,
    deepLink: ZorviLinks.MyEvents(),
    userIds: others.filter(userId => !unpaid.includes(userId)),
  })
}
