import type {World} from '../World.ts'
import type {EventRecord} from './eventRecords.ts'
import {saveEvent} from './saveEvent.ts'
import {tellOfEvent} from './tellOfEvent.ts'

/** Those who answered hear of it. */
export function cancelEvent(world: World, event: EventRecord, eventId: string, senderId: string) {
  saveEvent(world.database, eventId, {...event, canceled: true})
  tellOfEvent(world, {...event, eventId}, 'rsvpedOnly', {
    body: ['This event was canceled', 'このイベントは中止になりました'],
    senderId,
    type: 'Event_Canceled',
  })
}
