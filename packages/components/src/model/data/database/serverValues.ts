/** Same as the SDK's `serverTimestamp()` and `increment()`, without importing the SDK, which takes long. */

/** Stores the server's current time in milliseconds. */
export const FirebaseServerTimestamp = (): object => ({'.sv': 'timestamp'})

/** Adds `by` to the stored number. */
export const FirebaseServerIncrement = (by: number): object => ({'.sv': {increment: by}})
