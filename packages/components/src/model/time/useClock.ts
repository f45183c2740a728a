import {useSyncExternalStore} from 'react'
import {AppState} from 'react-native'
import {startOfDay} from './dates'
import {deviceTimezone, rereadTimezone} from './deviceTimezone'
import {MINUTE} from './durations'

const readers = new Set<() => void>()
/** What was read before the person left the app may have another answer in the same minute. */
let returns = 0
let timer: ReturnType<typeof setTimeout> | undefined

const rest = () => {
  clearTimeout(timer)
  timer = undefined
}

/** Tells of each new minute, for as long as anybody reads. */
const run = () => {
  rest()
  const untilNext = MINUTE - (Date.now() % MINUTE)
  timer = setTimeout(tell, untilNext + 1)
}

function tell() {
  run()
  for (const read of readers) read()
}

// Away from the app timers rest or fall behind, and what nobody sees need not be true.
const followApp = () =>
  AppState.addEventListener('change', state => {
    if (state === 'background') rest()
    if (state !== 'active') return
    returns += 1
    rereadTimezone()
    tell()
  })
let subscription: ReturnType<typeof followApp> | undefined

const subscribe = (read: () => void) => {
  if (readers.size === 0) {
    subscription = followApp()
    rereadTimezone()
    if (AppState.currentState !== 'background') run()
  }
  readers.add(read)
  return () => {
    readers.delete(read)
    if (readers.size > 0) return
    subscription?.remove()
    rest()
  }
}

/** Each look at the store asks twice or more, and telling how long ago something was takes its time. */
const oncePerMinute = <Value>(read: (now: number) => Value) => {
  let known: {minute: number; returns: number; value: Value} | undefined
  return () => {
    const now = Date.now()
    const minute = Math.floor(now / MINUTE)
    if (known?.minute !== minute || known.returns !== returns) {
      known = {minute, returns, value: read(now)}
    }
    return known.value
  }
}

/**
 * What the present makes of something: "Today", "2h", whether an event is over. A screen may stay open
 * for days: it is drawn again in the minute in which the answer has become another. Ask for the answer
 * itself, such as the start of the day; the time as such would draw the screen each minute.
 */
export const useClock = <Value extends boolean | number | string | null | undefined>(
  read: (now: number) => Value,
) => useSyncExternalStore(subscribe, oncePerMinute(read))

/** When the present day began, by the device's clock. */
export const useToday = () => useClock(now => startOfDay(now))

/** For whatever writes a time: it is drawn again when the person comes back in another time zone. */
export const useDeviceTimezone = () => useClock(deviceTimezone)

/** The last of the moments that has come; 0 before the first. */
export const findLastPassed = (moments: readonly number[], now: number) =>
  moments.reduce((last, moment) => (moment <= now && moment > last ? moment : last), 0)
