import type {Database} from '../../database/Database.ts'
import {readHold} from './eventHolds.ts'
import {findPartyPhase} from './partyPhase.ts'
import {readParty} from './readParty.ts'

/**
 * Paid places outlive their owner's account, but not the queue: nobody is left to pay for another one.
 * Answers whether there were any, and so whether the queue is another one now.
 */
export function endAbandonedPlaces(
  database: Database,
  eventId: string,
  waiting: readonly string[],
) {
  const abandoned = waiting.filter(userId => {
    const hold = readHold(database, eventId, userId)
    return hold && findPartyPhase(readParty(database, eventId, userId, hold).facts) === 'abandoned'
  })
  const changes = abandoned.map(userId => [`eventAttendance/v2/${eventId}/${userId}`, null])
  if (changes.length > 0) database.write(Object.fromEntries(changes))
  return changes.length > 0
}
