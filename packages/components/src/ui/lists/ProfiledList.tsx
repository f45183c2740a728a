import {FlashList, type FlashListProps, type FlashListRef} from '@shopify/flash-list'
import type {Ref} from 'react'
import {useListPerformance} from '@/model/analytics/useListPerformance'
import {patchFlashList} from './patchFlashList'
import {useRowErrorBoundaries} from './RowErrorBoundary'
import {OrderedRow, useSortedRows} from './sortedRows'

type ProfiledListProps<Item> = FlashListProps<Item> & {
  /** Name of the list in performance reports. */
  name: string
  ref?: Ref<FlashListRef<Item>>
}

/** A FlashList that reports how long it takes to render. */
export function ProfiledList<Item>({name, renderItem, ...list}: ProfiledListProps<Item>) {
  const hasItems = Boolean(list.data?.length)
  const renderItemSafely = useRowErrorBoundaries(renderItem)
  patchFlashList()
  useSortedRows()
  return (
    <FlashList
      CellRendererComponent={OrderedRow}
      // By default, the first tap would only close the keyboard.
      keyboardShouldPersistTaps="handled"
      {...list}
      {...useListPerformance(name, hasItems)}
      renderItem={renderItemSafely}
    />
  )
}
