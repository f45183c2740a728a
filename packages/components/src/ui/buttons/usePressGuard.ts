import {useRef} from 'react'

const maxInterval = 2000

/**
 * Runs the first of several quick presses and drops the rest until there was no press for `quietTime` ms;
 * steady tapping gets through every two seconds.
 */
export const usePressGuard = (quietTime = maxInterval) => {
  const last = useRef({act: -Infinity, press: -Infinity})
  return (act: (() => void) | undefined) => {
    const now = performance.now()
    const {act: lastAct, press: lastPress} = last.current
    last.current.press = now
    if (now - lastPress < quietTime && now - lastAct < maxInterval) return
    last.current.act = now
    act?.()
  }
}
