import {useEffect, useState} from 'react'
import {minimumViewTime} from '@/ui/buttons/minimumViewTime'

/**
 * Keeps removed rows in the list for a moment, so that the next row doesn't move under the user's finger. The
 * caller must disable rows with `isRemoved`.
 */
export const useDelayedRemoval = <Row>(rows: readonly Row[], keyOf: (row: Row) => string) => {
  const [lastRows, setLastRows] = useState(rows)
  const keys = new Set(rows.map(keyOf))
  const shown = rows.map(row => ({isRemoved: false, row}))
  for (const [index, row] of lastRows.entries()) {
    if (!keys.has(keyOf(row))) shown.splice(index, 0, {isRemoved: true, row})
  }
  const isSettled = lastRows.length === rows.length && shown.length === rows.length

  useEffect(() => {
    if (isSettled) return undefined
    const timer = setTimeout(() => setLastRows(rows), minimumViewTime)
    return () => clearTimeout(timer)
  }, [isSettled, rows])
  return shown
}
