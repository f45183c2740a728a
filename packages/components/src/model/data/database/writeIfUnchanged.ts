import {randomUuid} from '@/model/device/randomUuid'
import {conflictError} from '../calls/refusals'
import {getErrorCode} from '../getErrorCode'
import {FirebaseDatabase} from './FirebaseDatabase'
import {writeWhileConnected} from './writeWhileConnected'

type Fields = Readonly<Record<string, unknown>>

const write = (values: Fields) => writeWhileConnected(() => FirebaseDatabase().ref().update(values))

/**
 * Changes fields of a record that others change too: none of them, when one is no longer as it was read. A
 * write whose line breaks off is sent on reconnecting, and would undo what others did meanwhile; by its id
 * it is done once. Without a path, the fields are whole paths.
 */
export const writeIfUnchanged = async (path: string, changes: Fields, baseValues: Fields) => {
  const basePath = path.replace(/^\//, '')
  const pathOf = (field: string) => (basePath ? `${basePath}/${field}` : field)
  const fields = Object.keys(changes).filter(field => changes[field] !== undefined)
  const written = Object.fromEntries(fields.map(field => [pathOf(field), changes[field]]))
  const baseEntries = Object.fromEntries(
    fields
      .filter(field => field in baseValues)
      .map(field => [`asRead/${pathOf(field)}`, baseValues[field] ?? null]),
  )
  try {
    await write({...written, ...baseEntries, 'asRead/requestId': randomUuid()})
  } catch (error) {
    // A right that is missing and a record that has changed are refused in the same words.
    if (getErrorCode(error) !== 'database/permission-denied') throw error
    const isUnchanged = await write(baseEntries).then(
      () => true,
      () => false,
    )
    throw isUnchanged ? error : conflictError(error)
  }
}
