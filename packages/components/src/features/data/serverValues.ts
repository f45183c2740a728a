import {increment, serverTimestamp} from './firebaseClients'

/** Replaced by the database with its own time in milliseconds. */
export const FirebaseServerTimestamp = (): object => serverTimestamp()

/** Replaced by the database with the stored number plus this one. */
export const FirebaseServerIncrement = (by: number): object => increment(by)
