import {FlashList, type FlashListProps, type FlashListRef} from '@shopify/flash-list'
import type {Ref} from 'react'
import {useListPerformance} from '@/model/analytics/useListPerformance'
import {forgiveMissingRows} from './missingRows'
import {useGuardedRows} from './RowGuard'
import {OrderedRow, useRowsInOrder} from './rowsInOrder'

type ProfiledListProps<Item> = FlashListProps<Item> & {
  /** Under which the list's speed is reported. */
  name: string
  ref?: Ref<FlashListRef<Item>>
}

/** A long list that tells how fast it drew. */
export function ProfiledList<Item>({name, renderItem, ...list}: ProfiledListProps<Item>) {
  const hasItems = Boolean(list.data?.length)
  const drawRow = useGuardedRows(renderItem)
  forgiveMissingRows()
  useRowsInOrder()
  return (
    <FlashList
      CellRendererComponent={OrderedRow}
      // A phone takes the first press for the end of the typing otherwise.
      keyboardShouldPersistTaps="handled"
      {...list}
      {...useListPerformance(name, hasItems)}
      renderItem={drawRow}
    />
  )
}
