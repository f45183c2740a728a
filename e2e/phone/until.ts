import {setTimeout as wait} from 'node:timers/promises'

/** In ms; long enough for a busy machine. */
const timeout = 60_000

/** Waits until `find` returns a value. */
export const until = async <Found>(
  describe: () => string,
  find: () => Found,
): Promise<NonNullable<Found>> => {
  const end = Date.now() + timeout
  for (;;) {
    const found = find()
    if (found) return found
    if (Date.now() > end) throw new Error(describe())
    await wait(50)
  }
}
