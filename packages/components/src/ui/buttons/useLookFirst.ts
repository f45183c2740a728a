import {useEffect, useState} from 'react'
import {lookTime} from './lookTime'

/**
 * For what deletes for good: until whoever opened the question must have seen it, its button looks and
 * is disabled. Somebody who saw nothing come of a press presses the same place again.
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
