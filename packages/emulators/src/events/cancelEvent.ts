import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {World} from '../World.ts'
import {readAttendance} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {getsRefund} from './prices.ts'
import {saveEvent} from './saveEvent.ts'
import {pictureOfEvent, tellOfEvent} from './tellOfEvent.ts'

const canceledAndRefunded = [
  'This event was canceled. Your payment is refunded.',
  'このイベントは中止になりました。お支払いいただいた金額は返金されます。',
] as const

const listRefunded = ({database}: World, event: EventRecord, eventId: string) =>
  Object.keys(readAttendance(database, eventId)).filter(userId =>
    getsRefund(database, {...event, eventId}, userId),
  )

/** Those who answered hear of it, and of the money that they get back. */
export function cancelEvent(world: World, event: EventRecord, eventId: string, senderId: string) {
  const refunded = listRefunded(world, event, eventId)
  saveEvent(world.database, eventId, {...event, canceled: true})
  for (const isRefunded of [true, false]) {
    tellOfEvent(world, {...event, eventId}, 'rsvpedOnly', {
      body: isRefunded
        ? canceledAndRefunded
        : ['This event was canceled', 'このイベントは中止になりました'],
      isFor: userId => refunded.includes(userId) === isRefunded,
      senderId,
      type: 'Event_Canceled',
    })
  }
}

/** Nothing is left of it but the money that goes back: those who paid find it among their payments. */
export function deleteEvent(world: World, event: EventRecord, eventId: string, senderId: string) {
  const refunded = listRefunded(world, event, eventId)
  saveEvent(world.database, eventId, null)
  notifyPeople(world, {
    body: canceledAndRefunded,
    channelId: 'eventsUpdated',
    communityId: event.communityId,
    deepLink: ZorviLinks.MyAccount_Payments(),
    inboxId: `payment_${eventId}`,
    inboxPicture: pictureOfEvent(event),
    notificationType: 'Event_Canceled',
    senderId,
    title: event.name ?? '',
    userIds: refunded,
  })
}
