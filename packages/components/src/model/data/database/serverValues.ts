/** These values are written out because importing the SDK takes long. */

/** The database replaces it with its current time in milliseconds. */
export const FirebaseServerTimestamp = (): object => ({'.sv': 'timestamp'})

/** The database replaces it with the stored number plus `by`. */
export const FirebaseServerIncrement = (by: number): object => ({'.sv': {increment: by}})
