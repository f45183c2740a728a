import type {Ref} from 'react'
import {type FlatListProps, ScrollView} from 'react-native'
import {FlatList} from '@/ui/lists/FlatList'

/** React Native's context that tells a list that it is inside a ScrollView. Doesn't exist on the web. */
const SheetScrolling = 'Context' in ScrollView ? ScrollView.Context : undefined

/**
 * A list for bottom sheets that scrolls by itself. Resetting the context avoids React Native's handling of
 * nested lists.
 */
export function ZorviContextualMenuFlatList<Item>(
  props: FlatListProps<Item> & {ref?: Ref<FlatList<Item>>},
) {
  const list = <FlatList nestedScrollEnabled {...props} />
  return SheetScrolling ? <SheetScrolling value={null}>{list}</SheetScrolling> : list
}
