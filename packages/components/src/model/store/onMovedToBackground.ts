import {watchBackground} from './watchBackground'

const callbacks: (() => void)[] = []
let isWatching = false

/**
 * Calls back whenever the app may be closed without further notice. Who asked last is called first:
 * the store, which asks at the start, then writes what all others have still told it.
 */
export const onMovedToBackground = (callback: () => void) => {
  callbacks.push(callback)
  if (!isWatching) watchBackground(() => callbacks.toReversed().forEach(call => call()))
  isWatching = true
  return () => {
    callbacks.splice(callbacks.indexOf(callback), 1)
  }
}
