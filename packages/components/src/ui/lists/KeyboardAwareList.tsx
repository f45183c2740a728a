import type {ComponentProps} from 'react'
import {KeyboardAwareScrollView} from '@/ui/keyboard/keyboardViews'
import {FlatList} from './FlatList'

type KeyboardAwareListProps<Item> = ComponentProps<typeof FlatList<Item>> & {
  /** A bar ends the screen below it, so that nothing of it lies under the system's. */
  hasBarBelow?: boolean
  /** Room kept between the focused input and the keyboard. */
  keyboardOffset?: number
}

/** A list with a field to search it: its last rows can be scrolled out from behind the keyboard. */
export function KeyboardAwareList<Item>({
  hasBarBelow,
  keyboardOffset,
  ...list
}: KeyboardAwareListProps<Item>) {
  return (
    <FlatList
      {...list}
      renderScrollComponent={scrollProps => (
        <KeyboardAwareScrollView
          {...scrollProps}
          hasBarBelow={hasBarBelow}
          keyboardOffset={keyboardOffset}
        />
      )}
    />
  )
}
