import type {StoreEnhancer} from '@reduxjs/toolkit'

const notificationDelay = 10

/** Notifies subscribers once per burst of actions, 10 ms after the last one, to save renders. */
export const batchNotifications: StoreEnhancer = createStore => (reducer, preloadedState) => {
  const store = createStore(reducer, preloadedState)
  const listeners = new Map<symbol, () => void>()
  let timer: ReturnType<typeof setTimeout> | undefined

  store.subscribe(() => {
    clearTimeout(timer)
    timer = setTimeout(() => {
      for (const listener of listeners.values()) listener()
    }, notificationDelay)
  })

  return {
    ...store,
    subscribe: listener => {
      const id = Symbol('listener')
      listeners.set(id, listener)
      return () => void listeners.delete(id)
    },
  }
}
