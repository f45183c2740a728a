import type {FlatListProps} from 'react-native'
import {BottomSheetFlatList} from './BottomSheet'

/** A list whose scrolling gives way to the sheet's drag. */
export function ZorviContextualMenuFlatList<Item>(props: FlatListProps<Item>) {
  return <BottomSheetFlatList {...props} />
}
