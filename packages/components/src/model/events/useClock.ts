import {useEffect, useState} from 'react'

/** Timers can't wait longer. */
const longestWait = 2 ** 31 - 1

/** The time, read anew whenever one of the moments has come: a page may stay open for hours. */
export const useClock = (moments: readonly number[]) => {
  const [now, setNow] = useState(() => Date.now())
  const next = Math.min(...moments.filter(moment => moment > now))
  useEffect(() => {
    if (!Number.isFinite(next)) return undefined
    const wait = Math.min(next - Date.now() + 1, longestWait)
    const timer = setTimeout(() => setNow(Date.now()), Math.max(wait, 0))
    return () => clearTimeout(timer)
  }, [next, now])
  return now
}
