import {setTimeout as wait} from 'node:timers/promises'

/** A machine that does much else takes its time. */
const patience = 60_000

/** Waits for what others are about to do. */
export const until = async <Found>(
  complaint: () => string,
  find: () => Found,
): Promise<NonNullable<Found>> => {
  const end = Date.now() + patience
  for (;;) {
    const found = find()
    if (found) return found
    if (Date.now() > end) throw new Error(complaint())
    await wait(50)
  }
}
