import {DAY} from './durations.ts'
import type {World} from './World.ts'

type StoredResponse<Answer> = {answer: Answer; asked?: Readonly<Record<string, unknown>>}

const dayOf = (time: number) => String(Math.floor(time / DAY))
const responsePath = (time: number, name: string) => `answers/${dayOf(time)}/${name}`

/** What somebody was answered, who may ask again because they never heard it. */
export function findStoredResponse<Answer>({database}: World, name: string) {
  const now = Date.now()
  const kept =
    database.read<string>(responsePath(now, name)) ??
    database.read<string>(responsePath(now - DAY, name))
  return kept === null ? null : (JSON.parse(kept) as StoredResponse<Answer>)
}

/** As text: the database itself keeps nothing of what is empty. */
export const storeResponse = ({database}: World, name: string, kept: StoredResponse<unknown>) =>
  database.write({[responsePath(Date.now(), name)]: JSON.stringify(kept)})

/** Nobody asks again for what they asked for the day before yesterday. */
export function deleteOldResponses({database}: World) {
  const days = Object.keys(database.read<object>('answers') ?? {})
  const past = days.filter(day => !(Number(day) >= Number(dayOf(Date.now())) - 1))
  if (past.length > 0) database.write(Object.fromEntries(past.map(day => [`answers/${day}`, null])))
}
