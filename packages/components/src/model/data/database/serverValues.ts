/** What the database replaces, as it reads it: its clients take long to load. */

/** Replaced by the database with its own time in milliseconds. */
export const FirebaseServerTimestamp = (): object => ({'.sv': 'timestamp'})

/** Replaced by the database with the stored number plus this one. */
export const FirebaseServerIncrement = (by: number): object => ({'.sv': {increment: by}})
