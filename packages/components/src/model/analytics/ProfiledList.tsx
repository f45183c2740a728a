import {FlashList, type FlashListProps, type FlashListRef} from '@shopify/flash-list'
import type {Ref} from 'react'
import {OrderedRow, useRowsInOrder} from './rowsInOrder'
import {useListPerformance} from './useListPerformance'

type ProfiledListProps<Item> = FlashListProps<Item> & {
  /** Under which the list's speed is reported. */
  name: string
  ref?: Ref<FlashListRef<Item>>
}

/** A long list that tells how fast it drew. */
export function ProfiledList<Item>({name, ...list}: ProfiledListProps<Item>) {
  const hasItems = Boolean(list.data?.length)
  useRowsInOrder()
  return (
    <FlashList
      CellRendererComponent={OrderedRow}
      {...list}
      {...useListPerformance(name, hasItems)}
    />
  )
}
