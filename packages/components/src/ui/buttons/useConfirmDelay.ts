import {useEffect, useState} from 'react'
import {minimumViewTime} from './minimumViewTime'

/**
 * Returns true for a short time after a confirmation has opened, to disable its delete button. Users who
 * haven't noticed that it opened press the same place again.
 */
export const useConfirmDelay = (isOpen: boolean) => {
  const [isSeen, setIsSeen] = useState(false)
  if (isSeen && !isOpen) setIsSeen(false)
  useEffect(() => {
    if (!isOpen) return undefined
    const timer = setTimeout(() => setIsSeen(true), minimumViewTime)
    return () => clearTimeout(timer)
  }, [isOpen])
  return isOpen && !isSeen
}
