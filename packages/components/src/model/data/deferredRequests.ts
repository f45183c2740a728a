/**
 * What the app asks of the back end waits until the first screen is drawn from what is stored. The
 * doors to the back end see to that; nobody else has to think of it.
 */

/** A start that shows no screen by then goes on all the same. */
const maxDelay = 5000

let deferred: (() => void)[] | undefined

/** Attaches what was held, and from now on everything at once. */
export const releaseRequests = () => {
  const waiting = deferred ?? []
  deferred = undefined
  // Each by itself: one that fails keeps nobody else from their news.
  waiting.forEach(attach => queueMicrotask(attach))
}

/** The first screen draws what is stored: what the back end has to add comes right after it. */
export const deferRequests = () => {
  deferred = []
  setTimeout(releaseRequests, maxDelay)
}

/** Nothing to wait for, most of the time. */
export const untilRequestsReleased = () =>
  deferred && new Promise<void>(resolve => runWhenReleased(resolve))

export const runWhenReleased = (attach: () => void) => {
  if (deferred) deferred.push(attach)
  else attach()
}
