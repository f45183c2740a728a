import {watchBackground} from './watchBackground'

const callbacks: (() => void)[] = []
let isWatching = false

/**
 * Calls back whenever the app may be closed without further notice. Callbacks run in reverse order
 * of registration: the store registers first, so it persists what the others have dispatched.
 */
export const onMovedToBackground = (callback: () => void) => {
  callbacks.push(callback)
  if (!isWatching) watchBackground(() => callbacks.toReversed().forEach(call => call()))
  isWatching = true
  return () => {
    callbacks.splice(callbacks.indexOf(callback), 1)
  }
}
