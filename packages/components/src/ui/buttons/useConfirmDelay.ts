import {useEffect, useState} from 'react'
import {lookTime} from './minimumViewTime'

/**
 * Returns true for a short time after a confirmation has opened, to disable its delete button. Users who
 * haven't noticed that it opened press the same place again.
 */
export const useLookFirst = (isOpen: boolean) => {
  const [isSeen, setIsSeen] = useState(false)
  if (isSeen && !isOpen) setIsSeen(false)
  useEffect(() => {
    if (!isOpen) return undefined
    const timer = setTimeout(() => setIsSeen(true), lookTime)
    return () => clearTimeout(timer)
  }, [isOpen])
  return isOpen && !isSeen
}
