import {FunctionError} from '../FunctionError.ts'
import {readSettings} from '../records/people.ts'
import {countUse, requirePerson} from './callable.ts'
import type {Call} from './callable.ts'

/**
 * Where the caller reads their mail. Anybody can write anybody's address into their settings, so lists
 * of people and previews wait until it is confirmed.
 */
export function requireOwnAddress(call: Call, limit: 'mailedPreviews' | 'mailedTables') {
  const {userId} = requirePerson(call)
  const {accounts, database} = call.world
  const {email} = readSettings(database, userId)
  if (!email) throw new FunctionError('failed-precondition', 'You have no e-mail address')
  if (!accounts.hasConfirmed(userId, email)) {
    const details = {preconditionType: 'confirmed-email'}
    throw new FunctionError('failed-precondition', 'Confirm your e-mail address first', details)
  }
  countUse(call, limit)
  return email
}
