import {LegendList, type LegendListProps, type LegendListRef} from '@legendapp/list/react-native'
import type {Ref} from 'react'
import {Platform} from 'react-native'
import {useRowErrorBoundaries} from '@/ui/lists/RowErrorBoundary'

export type MessageListRef = LegendListRef
type MessageListProps<Item> = LegendListProps<Item> & {ref?: Ref<MessageListRef>}

/** On web, LegendList would pass the prop on to the DOM. */
const nativeProps = Platform.OS === 'web' ? {} : {keyboardShouldPersistTaps: 'handled' as const}

/**
 * A list that opens at its end, stays there when items are added, and keeps its scroll position when older
 * items load.
 */
export function MessageList<Item>({renderItem, ...props}: MessageListProps<Item>) {
  const renderRow = useRowErrorBoundaries(renderItem)
  return (
    <LegendList
      alignItemsAtEnd
      initialScrollAtEnd
      maintainScrollAtEnd
      maintainVisibleContentPosition
      recycleItems={false}
      showsVerticalScrollIndicator={false}
      {...nativeProps}
      {...props}
      renderItem={renderRow}
    />
  )
}
