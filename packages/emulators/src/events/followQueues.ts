import {isDeepStrictEqual} from 'node:util'
import type {FollowUp, World} from '../World.ts'
import {eventEnd, readAttendance, readEvent} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {listWaiting} from './places.ts'
import {notifyOfEvent} from './tellOfEvent.ts'

/** Who comes, and whether they had a place when it was last looked. */
type Places = Record<string, boolean>

const tell = (world: World, event: EventRecord, userIds: readonly string[], hasPlace: boolean) =>
  notifyOfEvent(world, event, {
    body: hasPlace
      ? ['You have a place now', 'キャンセル待ちから繰り上がり、参加が確定しました']
      : ['You are on the waitlist now', 'キャンセル待ちになりました'],
    channelId: 'eventsUpdated',
    notificationType: hasPlace ? 'Event_UpgradedFromWaitlist' : 'Event_Waitlisted',
    userIds,
  })

/**
 * Tells those who get a place or lose it, be it by a host's hand, another size of the event or
 * somebody's cancellation. Whoever has just answered reads it there.
 */
export const followQueues: FollowUp = (world, paths) => {
  const {database} = world
  const events = new Set<string>()
  for (const [area, version, eventId] of paths) {
    const isEvent = area === 'events' || area === 'eventAttendance'
    if (isEvent && version === 'v2' && eventId) events.add(eventId)
  }
  for (const eventId of events) {
    const path = `eventPlaces/${eventId}`
    const event = readEvent(database, eventId)
    const attendance = event ? readAttendance(database, eventId) : {}
    const known = database.read<Places>(path) ?? {}
    const waiting = new Set(listWaiting(event ?? {}, attendance))
    const places: Places = Object.fromEntries(
      Object.keys(attendance)
        .filter(userId => attendance[userId]?.going === 'yes')
        .map(userId => [userId, !waiting.has(userId)]),
    )
    if (isDeepStrictEqual(places, known)) continue
    database.write({[path]: places})
    if (!event || event.canceled || event.isDraft || eventEnd(event) < Date.now()) continue
    const findMoved = (hasPlace: boolean) =>
      Object.keys(places).filter(id => places[id] === hasPlace && known[id] === !hasPlace)
    for (const hasPlace of [true, false]) {
      tell(world, {...event, eventId}, findMoved(hasPlace), hasPlace)
    }
  }
}
