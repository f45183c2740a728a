/**
 * What the app asks of the back end waits until the first screen is drawn from what is stored. The
 * doors to the back end see to that; nobody else has to think of it.
 */

/** A start that shows no screen by then goes on all the same. */
const longestHold = 5000

let held: (() => void)[] | undefined

/** Attaches what was held, and from now on everything at once. */
export const releaseListeners = () => {
  const waiting = held ?? []
  held = undefined
  // Each by itself: one that fails keeps nobody else from their news.
  waiting.forEach(attach => queueMicrotask(attach))
}

/** The first screen draws what is stored: what the back end has to add comes right after it. */
export const holdListeners = () => {
  held = []
  setTimeout(releaseListeners, longestHold)
}

/** Nothing to wait for, most of the time. */
export const untilReleased = () => held && new Promise<void>(resolve => attachWhenReleased(resolve))

export const attachWhenReleased = (attach: () => void) => {
  if (held) held.push(attach)
  else attach()
}
