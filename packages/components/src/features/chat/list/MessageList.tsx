import {LegendList, type LegendListProps, type LegendListRef} from '@legendapp/list/react-native'
import type {Ref} from 'react'
import {Platform} from 'react-native'
import {useGuardedRows} from '@/ui/lists/RowErrorBoundary'

export type MessageListRef = LegendListRef
type MessageListProps<Item> = LegendListProps<Item> & {ref?: Ref<MessageListRef>}

/** The browser's list would hand it on to the page. */
const phoneProps = Platform.OS === 'web' ? {} : {keyboardShouldPersistTaps: 'handled' as const}

/** A list that opens at its end, stays there as it grows, and holds its place when older items come. */
export function MessageList<Item>({renderItem, ...props}: MessageListProps<Item>) {
  const drawRow = useGuardedRows(renderItem)
  return (
    <LegendList
      alignItemsAtEnd
      initialScrollAtEnd
      maintainScrollAtEnd
      maintainVisibleContentPosition
      recycleItems={false}
      showsVerticalScrollIndicator={false}
      {...phoneProps}
      {...props}
      renderItem={drawRow}
    />
  )
}
