import {useEffect, useState} from 'react'
import {lookTime} from '@/ui/buttons/minimumViewTime'

/**
 * Keeps removed rows in the list for a moment, so that the next row doesn't move under the user's finger. The
 * caller must disable rows with `isGone`.
 */
export const useSteadyRows = <Row>(rows: readonly Row[], keyOf: (row: Row) => string) => {
  const [held, setHeld] = useState(rows)
  const keys = new Set(rows.map(keyOf))
  const steady = rows.map(row => ({isGone: false, row}))
  for (const [index, row] of held.entries()) {
    if (!keys.has(keyOf(row))) steady.splice(index, 0, {isGone: true, row})
  }
  const isSettled = held.length === rows.length && steady.length === rows.length

  useEffect(() => {
    if (isSettled) return undefined
    const timer = setTimeout(() => setHeld(rows), lookTime)
    return () => clearTimeout(timer)
  }, [isSettled, rows])
  return steady
}
