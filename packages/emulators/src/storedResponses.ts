import {DAY} from './durations.ts'
import type {World} from './World.ts'

type StoredResponse<Answer> = {answer: Answer; asked?: Readonly<Record<string, unknown>>}

const dayOf = (time: number) => String(Math.floor(time / DAY))
const responsePath = (time: number, name: string) => `answers/${dayOf(time)}/${name}`

/** Finds the response to an earlier request, for clients that repeat it because the response was lost. */
export function findStoredResponse<Answer>({database}: World, name: string) {
  const now = Date.now()
  const stored =
    database.read<string>(responsePath(now, name)) ??
    database.read<string>(responsePath(now - DAY, name))
  return stored === null ? null : (JSON.parse(stored) as StoredResponse<Answer>)
}

/** Stored as JSON text, because the database drops null and empty objects. */
export const storeResponse = ({database}: World, name: string, stored: StoredResponse<unknown>) =>
  database.write({[responsePath(Date.now(), name)]: JSON.stringify(stored)})

/** Keeps the responses of today and yesterday. */
export function deleteOldResponses({database}: World) {
  const days = Object.keys(database.read<object>('answers') ?? {})
  const past = days.filter(day => !(Number(day) >= Number(dayOf(Date.now())) - 1))
  if (past.length > 0) database.write(Object.fromEntries(past.map(day => [`answers/${day}`, null])))
}
