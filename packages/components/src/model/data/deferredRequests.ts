/**
 * Defers all requests to the back end until the first screen has been rendered from stored data. The clients
 * in this folder call it, so that other code doesn't need to.
 */

/** Requests start after this time even if no screen was rendered. */
const maxDelay = 5000

let deferred: (() => void)[] | undefined

/** Runs the deferred requests. Later ones run immediately. */
export const releaseRequests = () => {
  const waiting = deferred ?? []
  deferred = undefined
  // Separate microtasks, so that one error doesn't stop the others.
  waiting.forEach(run => queueMicrotask(run))
}

/** Called at start-up, before the first screen renders. */
export const deferRequests = () => {
  deferred = []
  setTimeout(releaseRequests, maxDelay)
}

/** Returns undefined when requests aren't deferred, which is most of the time. */
export const untilRequestsReleased = () =>
  deferred && new Promise<void>(resolve => runWhenReleased(resolve))

export const runWhenReleased = (run: () => void) => {
  if (deferred) deferred.push(run)
  else run()
}
