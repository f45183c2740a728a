import type {FlashListProps} from '@shopify/flash-list'
import {type ComponentProps, useEffect} from 'react'
import {View} from 'react-native'

type RowProps = ComponentProps<typeof View> & {index: number}

/** Stores the row's index in the DOM. */
export const OrderedRow: FlashListProps<unknown>['CellRendererComponent'] = ({
  index,
  ...row
}: RowProps) => <View {...row} {...{dataSet: {row: index}}} />

const indexOf = (row: Element) => Number(row.getAttribute('data-row'))

/** Moves the other rows around the focused one, which would lose the focus if it were moved. */
const sortRows = (list: Element) => {
  const rows = [...list.children]
  const sorted = rows.toSorted((one, other) => indexOf(one) - indexOf(other))
  if (sorted.every((row, index) => row === rows[index])) return
  const focused = sorted.findIndex(row => row.contains(document.activeElement))
  sorted.forEach((row, index) => {
    if (index < focused) sorted[focused]?.before(row)
    else if (index > focused) list.append(row)
  })
}

/**
 * FlashList recycles rows, so their order in the DOM, which the Tab key follows, differs from the visible
 * order. Sorts them when Tab is pressed.
 */
export const useSortedRows = (): void =>
  useEffect(() => {
    if (typeof document === 'undefined') return undefined
    const sortLists = ({key}: KeyboardEvent) => {
      if (key !== 'Tab') return
      const rows = document.querySelectorAll('[data-row]')
      new Set([...rows].flatMap(row => row.parentElement ?? [])).forEach(sortRows)
    }
    window.addEventListener('keydown', sortLists, true)
    return () => window.removeEventListener('keydown', sortLists, true)
  }, [])
