import {randomUuid} from '@/model/device/randomUuid'
import {getErrorCode} from '../getErrorCode'
import {databasePath} from '../database/databasePath'
import {FirebaseDatabase} from '../database/FirebaseDatabase'
import {readWhileConnected} from '../database/writeWhileConnected'

const lostCodes = ['deadline-exceeded', 'internal', 'unavailable', 'unknown']

/** The call broke off: what it asked for may have been done. */
export const isResponseLost = (error: unknown) => lostCodes.includes(getErrorCode(error))

/** With less time left, in ms, a call isn't repeated. */
const minRetryTime = 100

/**
 * Repeats a call once if its answer was lost. Only for calls that the back end runs once however often they
 * arrive. Both tries share the time limit, in ms.
 */
export const retryLostResponse = async <Answer>(
  ask: (timeout?: number) => Promise<Answer>,
  timeout?: number,
): Promise<Answer> => {
  const startedAt = Date.now()
  try {
    return await ask(timeout)
  } catch (error) {
    const left = timeout && timeout - (Date.now() - startedAt)
    if (!isResponseLost(error) || (left !== undefined && left < minRetryTime)) throw error
    return ask(left)
  }
}

/** Whether a call whose answer was lost has done its work, as a record tells. */
export const succeededDespiteError = async (error: unknown, isDone: () => Promise<boolean>) =>
  isResponseLost(error) && (await readWhileConnected(isDone).catch(() => false))

/** Where a record tells whether it was done, that has the last word when no answer arrives. */
export const callAndVerify = async (ask: () => Promise<void>, isDone: () => Promise<boolean>) => {
  try {
    await ask()
  } catch (error) {
    if (!(await succeededDespiteError(error, isDone))) throw error
  }
}

/** Milliseconds that the record gets which tells. */
const readTimeout = 5000

/**
 * A record that is followed is read from the device, where its latest change may be missing. The line
 * keeps the order: once something else was answered, all changes before it have arrived.
 */
const waitForPendingChanges = () =>
  FirebaseDatabase()
    .ref(databasePath`/stripe/subscriptions/membershipPlans/${randomUuid()}`)
    .once('value')

/** The record as the back end has it now; undefined when it can't be asked. */
export const readLatest = <Value>(path: string): Promise<Value | null | undefined> =>
  Promise.race([
    waitForPendingChanges()
      .then(() => FirebaseDatabase().ref(path).once('value'))
      .then(
        snapshot => snapshot.val<Value>(),
        () => undefined,
      ),
    new Promise<undefined>(resolve => setTimeout(() => resolve(undefined), readTimeout)),
  ])
