import {useSyncExternalStore} from 'react'
import {AppState} from 'react-native'
import {startOfDay} from './dates'
import {deviceTimezone, rereadTimezone} from './deviceTimezone'
import {MINUTE} from './durations'

const listeners = new Set<() => void>()
/** Part of the cache key: values may change within a minute while the app is in the background. */
let returnCount = 0
let timer: ReturnType<typeof setTimeout> | undefined

const stopTimer = () => {
  clearTimeout(timer)
  timer = undefined
}

/** Notifies the listeners at the start of each minute, while there are any. */
const startTimer = () => {
  stopTimer()
  const untilNextMinute = MINUTE - (Date.now() % MINUTE)
  timer = setTimeout(notifyListeners, untilNextMinute + 1)
}

function notifyListeners() {
  startTimer()
  for (const read of listeners) read()
}

// Timers are unreliable in the background, and nothing is visible there.
const listenToAppState = () =>
  AppState.addEventListener('change', state => {
    if (state === 'background') stopTimer()
    if (state !== 'active') return
    returnCount += 1
    rereadTimezone()
    notifyListeners()
  })
let subscription: ReturnType<typeof listenToAppState> | undefined

const subscribe = (read: () => void) => {
  if (listeners.size === 0) {
    subscription = listenToAppState()
    rereadTimezone()
    if (AppState.currentState !== 'background') startTimer()
  }
  listeners.add(read)
  return () => {
    listeners.delete(read)
    if (listeners.size > 0) return
    subscription?.remove()
    stopTimer()
  }
}

/**
 * Caches the value for a minute: useSyncExternalStore reads it at least twice per render, and
 * formatting relative times is slow.
 */
const oncePerMinute = <Value>(read: (now: number) => Value) => {
  let cached: {minute: number; returns: number; value: Value} | undefined
  return () => {
    const now = Date.now()
    const minute = Math.floor(now / MINUTE)
    if (cached?.minute !== minute || cached.returns !== returnCount) {
      cached = {minute, returns: returnCount, value: read(now)}
    }
    return cached.value
  }
}

/**
 * A value that depends on the current time, such as "Today", "2h" or whether an event is over.
 * Re-renders only when the value changes, checked every minute, so return the final value and not
 * the time itself.
 */
export const useClock = <Value extends boolean | number | string | null | undefined>(
  read: (now: number) => Value,
) => useSyncExternalStore(subscribe, oncePerMinute(read))

/** The start of the current day in the device's time zone. */
export const useToday = () => useClock(now => startOfDay(now))

/** The device's time zone. Re-renders when the user returns to the app in another one. */
export const useDeviceTimezone = () => useClock(deviceTimezone)

/** The latest of the given times that has passed; 0 if none has. */
export const findLastPassed = (times: readonly number[], now: number) =>
  times.reduce((last, moment) => (moment <= now && moment > last ? moment : last), 0)
