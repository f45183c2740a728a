import {FirebaseFunctionsError} from '../data/FirebaseFunctionsError'
import {FirebaseDatabase} from '../data/FirebaseDatabase'

const lostCodes = ['deadline-exceeded', 'internal', 'unavailable', 'unknown']

/** The call broke off: what it asked for may have been done. */
export const isAnswerLost = (error: unknown) =>
  error instanceof FirebaseFunctionsError && lostCodes.includes(error.code)

/** Milliseconds that the record gets which tells. */
const patience = 5000

/** The record as the back end has it now; undefined when it can't be asked. */
export const readNow = <Value>(path: string): Promise<Value | null | undefined> =>
  Promise.race([
    FirebaseDatabase()
      .ref(path)
      .once('value')
      .then(
        snapshot => snapshot.val<Value>(),
        () => undefined,
      ),
    new Promise<undefined>(resolve => setTimeout(() => resolve(undefined), patience)),
  ])
