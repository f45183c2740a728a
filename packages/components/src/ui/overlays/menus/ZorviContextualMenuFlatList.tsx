import type {Ref} from 'react'
import {type FlatListProps, ScrollView} from 'react-native'
import {FlatList} from '@/ui/lists/FlatList'

/** By this a phone's lists see that they are inside something that scrolls; a browser has none. */
const SheetScrolling = 'Context' in ScrollView ? ScrollView.Context : undefined

/** The list of a bottom sheet, in a box of its own height: it scrolls there, not with the sheet. */
export function ZorviContextualMenuFlatList<Item>(
  props: FlatListProps<Item> & {ref?: Ref<FlatList<Item>>},
) {
  const list = <FlatList nestedScrollEnabled {...props} />
  return SheetScrolling ? <SheetScrolling value={null}>{list}</SheetScrolling> : list
}
