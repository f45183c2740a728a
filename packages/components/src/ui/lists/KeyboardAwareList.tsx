import type {ComponentProps} from 'react'
import {KeyboardAwareScrollView} from '@/ui/keyboard/keyboardViews'
import {FlatList} from './FlatList'

type KeyboardAwareListProps<Item> = ComponentProps<typeof FlatList<Item>> & {
  /** The screen has a bar below the list, which covers the bottom safe area. */
  hasBottomBar?: boolean
  /** Minimum distance between the focused input and the keyboard. */
  keyboardOffset?: number
}

/** A list for screens with a text field: its last rows can be scrolled above the keyboard. */
export function KeyboardAwareList<Item>({
  hasBottomBar,
  keyboardOffset,
  ...list
}: KeyboardAwareListProps<Item>) {
  return (
    <FlatList
      {...list}
      renderScrollComponent={scrollProps => (
        <KeyboardAwareScrollView
          {...scrollProps}
          hasBottomBar={hasBottomBar}
          keyboardOffset={keyboardOffset}
        />
      )}
    />
  )
}
