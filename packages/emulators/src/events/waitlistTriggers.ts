import {isDeepStrictEqual} from 'node:util'
import {describePlace} from '../../../components/src/model/events/rules/describePlace.ts'
import type {Database} from '../database/Database.ts'
import {removeAbandonedPlaces} from '../payments/events/removeAbandonedPlaces.ts'
import {createDayFormatter} from '../payments/billingDay.ts'
import {
  getsRefund,
  hasIntent,
  holdPath,
  isLatePlace,
  isUnpaidPlace,
  readHold,
} from '../payments/events/eventHolds.ts'
import {readParty} from '../payments/events/readParty.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {describeForPush} from './describeForMail.ts'
import {hasEnded, hostIds, readAttendance, readEvent} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {listWaiting} from './places.ts'
import {sendEventNotification} from './notifyOfEvent.ts'

/** By user id: whether a registered user had a place when this was last checked. */
type Places = Record<string, boolean>

const texts = {
  placed: ['You have a place now', 'キャンセル待ちから繰り上がり、参加が確定しました'],
  placedAndCharged: [
    'You have a place now. Your card is charged.',
    'キャンセル待ちから繰り上がり、参加が確定しました。お支払いが行われます。',
  ],
  /** The event has begun: only people who check in are charged. */
  placedLate: [
    'You have a place now. Your card is charged only if you are checked in.',
    'キャンセル待ちから繰り上がり、参加が確定しました。お支払いは、チェックインした場合にのみ行われます。',
  ],
  waiting: ['You are on the waitlist now', 'キャンセル待ちになりました'],
  waitingLate: [
    'You are on the waitlist now. Your payment is refunded.',
    'キャンセル待ちになりました。お支払いいただいた金額は返金されます。',
  ],
  /** The user no longer owes anything, but their saved card is charged if they get a place again. */
  waitingUnpaid: [
    'You are on the waitlist now. If you get a place, your card is charged, unless you cancel before.',
    'キャンセル待ちになりました。参加が確定するとお支払いが行われます。不要な場合は、その前にキャンセルしてください。',
  ],
  waitingRefunded: [
    'You are on the waitlist now, and your payment is refunded. Your card is charged again if you get a place.',
    'キャンセル待ちになりました。お支払いいただいた金額は返金されます。参加が再び確定した場合は、改めてお支払いが行われます。',
  ],
} as const satisfies Record<string, BilingualText>

function describeLostPlace(database: Database, event: EventRecord, userId: string): BilingualText {
  const {eventId = '', timestamp = 0} = event
  const hasBegun = timestamp <= Date.now()
  if (getsRefund(database, event, userId))
    return hasBegun ? texts.waitingLate : texts.waitingRefunded
  const isUnpaid = isUnpaidPlace(database, eventId, userId)
  return isUnpaid && !hasBegun ? texts.waitingUnpaid : texts.waiting
}

/**
 * Returns the text for a user who gets a place. It names the day of the charge, because the waitlist had none.
 * From then on, that day counts as agreed.
 */
function announcePlace(database: Database, event: EventRecord, userId: string): BilingualText {
  const {eventId = ''} = event
  const hold = readHold(database, eventId, userId)
  const isCharged = !hostIds(event).includes(userId) && isUnpaidPlace(database, eventId, userId)
  if (!hold || !isCharged) return texts.placed
  if (isLatePlace(hold, event)) return texts.placedLate
  const {billedAt, priceInCents} = readParty(database, eventId, userId, hold).facts
  if (priceInCents === 0) return texts.placed
  if (billedAt <= Date.now()) return texts.placedAndCharged
  const path = holdPath(eventId, userId)
  database.write({[`${path}/billedAt`]: null, [`${path}/billedFrom`]: billedAt})
  const day = createDayFormatter(database, {event, userId}, billedAt)
  return [
    `You have a place now. Your card is charged on ${day('en-US')}, unless you cancel before.`,
    `キャンセル待ちから繰り上がり、参加が確定しました。キャンセルしない場合、${day('ja-JP')}にお支払いが行われます。`,
  ]
}

function notifyOfPlaces(
  world: World,
  event: EventRecord,
  affectedIds: readonly string[],
  hasPlace: boolean,
) {
  const describe = (userId: string) =>
    (hasPlace ? announcePlace : describeLostPlace)(world.database, event, userId)
  for (const [body, userIds] of Map.groupBy(affectedIds, describe)) {
    const isCharged = hasPlace && body !== texts.placed
    sendEventNotification(world, event, {
      body,
      channelId: 'miscellaneousImportant',
      isMailedTo: () => true,
      // People who are charged or refunded.
      isUnlimited: body !== texts.placed && body !== texts.waiting,
      isVital: isCharged,
      notificationType: hasPlace ? 'Event_UpgradedFromWaitlist' : 'Event_Waitlisted',
      // People on the waitlist aren't notified of every move.
      pushDetails: userId =>
        `${describeForPush(world.database, event, userId)}\n${describePlace(event)}`.trim(),
      userIds,
    })
  }
}

/**
 * Notifies users who get or lose a place, whether by a host's change, another capacity or a cancellation.
 * Users who have just responded see it in the app.
 */
export const onWaitlistsChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  const events = new Set<string>()
  for (const [area, version, eventId] of paths) {
    const isEvent = area === 'events' || area === 'eventAttendance'
    if (isEvent && version === 'v2' && eventId) events.add(eventId)
  }
  for (const eventId of events) {
    const path = `eventPlaces/${eventId}`
    const event = readEvent(database, eventId)
    // Nobody is notified about ended events. Their places stay stored, so that people are notified if the
    // date is corrected.
    if (event && hasEnded(event)) continue
    const attendance = event ? readAttendance(database, eventId) : {}
    const placesBefore = database.read<Places>(path) ?? {}
    const waiting = new Set(listWaiting(event ?? {}, attendance))
    // Removing abandoned places changed the event, and that run of the trigger has notified everybody else.
    if (removeAbandonedPlaces(database, eventId, [...waiting])) continue
    const places: Places = Object.fromEntries(
      Object.keys(attendance)
        .filter(userId => attendance[userId]?.going === 'yes')
        .map(userId => [userId, !waiting.has(userId)]),
    )
    if (isDeepStrictEqual(places, placesBefore)) continue
    database.write({[path]: places})
    if (!event || event.canceled || event.isDraft) continue
    // Checked-in people attend with or without a place: they are notified only if it affects a payment.
    const isConcerned = (id: string) =>
      !attendance[id]?.checkedIn || hasIntent(database, eventId, id)
    const findAffected = (hasPlace: boolean) =>
      Object.keys(places).filter(
        id => places[id] === hasPlace && placesBefore[id] === !hasPlace && isConcerned(id),
      )
    for (const hasPlace of [true, false]) {
      notifyOfPlaces(world, {...event, eventId}, findAffected(hasPlace), hasPlace)
    }
  }
}
