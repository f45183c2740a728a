import type {Database} from '../../database/Database.ts'
import {holdsPath} from './eventHolds.ts'
import type {Hold} from './eventHolds.ts'
import {findPartyPhase} from './partyPhase.ts'
import {readParty} from './readParty.ts'

/**
 * Removes places whose users deleted their account, so nobody can be charged for them. Paid places stay,
 * unless the user is on the waitlist. Returns whether any were removed, which changes the waitlist.
 */
export function removeAbandonedPlaces(
  database: Database,
  eventId: string,
  waiting: readonly string[],
) {
  const holds = Object.entries(database.read<Record<string, Hold>>(holdsPath(eventId)) ?? {})
  const abandoned = holds
    // Only users on the waitlist, or all users once an event that was over has a new date.
    .filter(([userId, {isOver}]) => isOver || waiting.includes(userId))
    .filter(([userId, hold]) => {
      const {facts} = readParty(database, eventId, userId, hold)
      return findPartyPhase(facts) === 'abandoned'
    })
  const changes = abandoned.map(([userId]) => [`eventAttendance/v2/${eventId}/${userId}`, null])
  if (changes.length > 0) database.write(Object.fromEntries(changes))
  return changes.length > 0
}
