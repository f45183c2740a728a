import {DAY} from './durations.ts'
import type {World} from './World.ts'

type Kept<Answer> = {
  answer: Answer
  asked?: Readonly<Record<string, unknown>>
  timestamp: number
}

const dayOf = (time: number) => String(Math.floor(time / DAY))
const placeOf = (time: number, name: string) => `answers/${dayOf(time)}/${name}`

/** What somebody was answered, who may ask again because they never heard it. */
export function findAnswer<Answer>({database}: World, name: string) {
  const now = Date.now()
  return (
    database.read<Kept<Answer>>(placeOf(now, name)) ??
    database.read<Kept<Answer>>(placeOf(now - DAY, name))
  )
}

export const keepAnswer = ({database}: World, name: string, kept: object) =>
  database.write({[placeOf(Date.now(), name)]: {...kept, timestamp: Date.now()}})

/** Nobody asks again for what they asked for the day before yesterday. */
export function forgetAnswers({database}: World) {
  const days = Object.keys(database.read<object>('answers') ?? {})
  const past = days.filter(day => !(Number(day) >= Number(dayOf(Date.now())) - 1))
  if (past.length > 0) database.write(Object.fromEntries(past.map(day => [`answers/${day}`, null])))
}
