import type {Ref} from 'react'
import {type FlatListProps, Platform, FlatList as PlainList} from 'react-native'
import {PagedScrollView} from './PagedScrollView'
import {useGuardedRows} from './RowGuard'

export type FlatList<Item = unknown> = PlainList<Item>

/** The phone's list, in which a row that can't be drawn doesn't take the others with it. */
export function FlatList<Item>({
  renderItem,
  ...list
}: FlatListProps<Item> & {ref?: Ref<PlainList<Item>>}) {
  return (
    <PlainList
      // A phone takes the first press for the end of the typing otherwise.
      keyboardShouldPersistTaps="handled"
      renderScrollComponent={
        list.pagingEnabled && Platform.OS === 'web'
          ? pages => <PagedScrollView {...pages} pageCount={list.data?.length ?? 0} />
          : undefined
      }
      {...list}
      renderItem={useGuardedRows(renderItem)}
    />
  )
}
