import {useEffect, useState} from 'react'

/**
 * Two quick presses on "Next" must not buy: what takes its place rests for a moment, and shows it. So it does
 * when the price or the day under review becomes another one, just before a finger comes down.
 */
export const useHasJustChanged = (reviewed: string) => {
  const [seen, setSeen] = useState(reviewed)
  useEffect(() => {
    const timer = setTimeout(() => setSeen(reviewed), reviewed ? 1000 : 0)
    return () => clearTimeout(timer)
  }, [reviewed])
  return reviewed !== '' && reviewed !== seen
}
