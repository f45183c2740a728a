import type {Ref} from 'react'
import {type FlatListProps, Platform, FlatList as PlainList} from 'react-native'
import {PagedScrollView} from './PagedScrollView'
import {useRowErrorBoundaries} from './RowErrorBoundary'

export type FlatList<Item = unknown> = PlainList<Item>

/** React Native's FlatList with an error boundary around each row. */
export function FlatList<Item>({
  renderItem,
  ...list
}: FlatListProps<Item> & {ref?: Ref<PlainList<Item>>}) {
  return (
    <PlainList
      // By default, the first tap would only close the keyboard.
      keyboardShouldPersistTaps="handled"
      renderScrollComponent={
        list.pagingEnabled && Platform.OS === 'web'
          ? pages => <PagedScrollView {...pages} pageCount={list.data?.length ?? 0} />
          : undefined
      }
      {...list}
      renderItem={useRowErrorBoundaries(renderItem)}
    />
  )
}
