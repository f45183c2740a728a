import {randomUuid} from '@/model/device/randomUuid'
import {getErrorCode} from '../getErrorCode'
import {databasePath} from '../database/databasePath'
import {FirebaseDatabase} from '../database/FirebaseDatabase'
import {readWhileConnected} from '../database/writeWhileConnected'

const lostCodes = ['deadline-exceeded', 'internal', 'unavailable', 'unknown']

/** Whether the response was lost: the back end may still have processed the call. */
export const isResponseLost = (error: unknown) => lostCodes.includes(getErrorCode(error))

/** A call isn't retried with less time left, in ms. */
const minRetryTime = 100

/**
 * Retries a call once if its response was lost. Only for idempotent calls. Both attempts share the timeout,
 * in ms.
 */
export const retryLostResponse = async <Result>(
  call: (timeout?: number) => Promise<Result>,
  timeout?: number,
): Promise<Result> => {
  const startedAt = Date.now()
  try {
    return await call(timeout)
  } catch (error) {
    const remainingTime = timeout && timeout - (Date.now() - startedAt)
    if (!isResponseLost(error) || (remainingTime !== undefined && remainingTime < minRetryTime))
      throw error
    return call(remainingTime)
  }
}

/** Whether a call succeeded although its response was lost. `isDone` checks the stored data. */
export const succeededDespiteError = async (error: unknown, isDone: () => Promise<boolean>) =>
  isResponseLost(error) && (await readWhileConnected(isDone).catch(() => false))

/** Runs a call. If its response is lost, the stored data decides whether it succeeded. */
export const callAndVerify = async (call: () => Promise<void>, isDone: () => Promise<boolean>) => {
  try {
    await call()
  } catch (error) {
    if (!(await succeededDespiteError(error, isDone))) throw error
  }
}

/** In milliseconds. */
const readTimeout = 5000

/**
 * The client reads a path that has a listener from its cache, where the latest change may be missing. The
 * connection preserves the order: once it has read an uncached path, all earlier changes have arrived.
 */
export const waitForPendingChanges = () =>
  FirebaseDatabase()
    .ref(databasePath`/stripe/subscriptions/membershipPlans/${randomUuid()}`)
    .once('value')

/** Reads the back end's current value; undefined if it can't be reached. */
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
