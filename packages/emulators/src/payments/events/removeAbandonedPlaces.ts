import type {Database} from '../../database/Database.ts'
import {holdsPath} from './eventHolds.ts'
import type {Hold} from './eventHolds.ts'
import {findPartyPhase} from './partyPhase.ts'
import {readParty} from './readParty.ts'

/**
 * Paid places outlive their owner's account, but not the queue, and a debt no new date: nobody is left to pay.
 * Answers whether there were any, and so whether the queue is another one now.
 */
export function removeAbandonedPlaces(
  database: Database,
  eventId: string,
  waiting: readonly string[],
) {
  const holds = Object.entries(database.read<Record<string, Hold>>(holdsPath(eventId)) ?? {})
  const abandoned = holds
    // The others have kept their place, unless the event was over and gets another date.
    .filter(([userId, {isOver}]) => isOver || waiting.includes(userId))
    .filter(([userId, hold]) => {
      const {facts} = readParty(database, eventId, userId, hold)
      return findPartyPhase(facts) === 'abandoned'
    })
  const changes = abandoned.map(([userId]) => [`eventAttendance/v2/${eventId}/${userId}`, null])
  if (changes.length > 0) database.write(Object.fromEntries(changes))
  return changes.length > 0
}
