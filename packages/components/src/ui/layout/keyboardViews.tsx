import type {ComponentRef, Ref} from 'react'
import {
  KeyboardAvoidingView as AvoidingView,
  type KeyboardAvoidingViewProps,
  ScrollView,
  type ScrollViewProps,
} from 'react-native'

export type KeyboardAwareScrollViewProps = ScrollViewProps & {
  /** Room kept between the focused input and the keyboard. */
  keyboardOffset?: number
  ref?: Ref<ComponentRef<typeof ScrollView>>
  /** Height of what stands above the scroll view. */
  topOffset?: number
}

/** Keeps the focused input in sight; a browser does that by itself. */
export function KeyboardAwareScrollView({
  keyboardOffset: _keyboardOffset,
  topOffset: _topOffset,
  ...scrollProps
}: KeyboardAwareScrollViewProps) {
  return <ScrollView {...scrollProps} />
}

/** Ends above the keyboard. */
export function KeyboardAvoidingView(props: KeyboardAvoidingViewProps) {
  return <AvoidingView {...props} />
}
