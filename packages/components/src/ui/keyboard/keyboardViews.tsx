import type {ComponentRef, Ref} from 'react'
import {
  KeyboardAvoidingView as AvoidingView,
  type HostInstance,
  type KeyboardAvoidingViewProps,
  ScrollView,
  type ScrollViewProps,
  View,
  type ViewProps,
} from 'react-native'

export type KeyboardAwareScrollViewProps = ScrollViewProps & {
  /** A bar ends the screen below it, so that nothing of it lies under the system's. */
  hasBarBelow?: boolean
  /** Room kept between the focused input and the keyboard. */
  keyboardOffset?: number
  ref?: Ref<ComponentRef<typeof ScrollView>>
  /** Height of what stands above the scroll view. */
  topOffset?: number
}

/** Keeps the focused input in sight; a browser does that by itself, but not from under a bar. */
export function KeyboardAwareScrollView({
  hasBarBelow: _hasBarBelow,
  keyboardOffset = 0,
  style,
  topOffset: _topOffset,
  ...scrollProps
}: KeyboardAwareScrollViewProps) {
  const room: object = {scrollPaddingBottom: keyboardOffset}
  return <ScrollView {...scrollProps} style={[style, room]} />
}

/** A bar at the bottom edge that goes up with the keyboard, over what the screen shows there. */
export function KeyboardBar(props: ViewProps & {ref?: Ref<HostInstance>}) {
  return <View {...props} />
}

/** Ends above the keyboard. */
export function KeyboardAvoidingView(props: KeyboardAvoidingViewProps) {
  return <AvoidingView {...props} />
}
