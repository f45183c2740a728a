import {randomUuid} from '@/model/device/randomUuid'
import {conflictError} from '../calls/refusals'
import {getErrorCode} from '../getErrorCode'
import {FirebaseDatabase} from './FirebaseDatabase'
import {writeWhileConnected} from './writeWhileConnected'

type Fields = Readonly<Record<string, unknown>>

const write = (values: Fields) => writeWhileConnected(() => FirebaseDatabase().ref().update(values))

/**
 * Updates fields that other users may edit too. If one of them no longer has its base value, nothing is
 * written and the call rejects with a conflict. The client resends a write after a lost connection, which
 * could undo changes made meanwhile; the request id makes the database apply it only once. With an empty
 * `path`, the fields are full paths.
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
    // The database reports missing permissions and changed values with the same error.
    if (getErrorCode(error) !== 'database/permission-denied') throw error
    const isUnchanged = await write(baseEntries).then(
      () => true,
      () => false,
    )
    throw isUnchanged ? error : conflictError(error)
  }
}
