import {FunctionError} from '../FunctionError.ts'
import {readSettings} from '../records/people.ts'
import {enforceLimit, requirePerson} from './callable.ts'
import type {Call} from './callable.ts'

/**
 * Returns the caller's e-mail address. It has to be confirmed, because users can enter any address in
 * their settings, and the e-mails contain personal data.
 */
export function requireConfirmedEmail(call: Call, limit: 'mailedPreviews' | 'mailedTables') {
  const {userId} = requirePerson(call)
  const {accounts, database} = call.world
  const {email} = readSettings(database, userId)
  if (!email) throw new FunctionError('failed-precondition', 'You have no e-mail address')
  if (!accounts.hasConfirmed(userId, email)) {
    const details = {preconditionType: 'confirmed-email'}
    throw new FunctionError('failed-precondition', 'Confirm your e-mail address first', details)
  }
  enforceLimit(call, limit)
  return email
}
