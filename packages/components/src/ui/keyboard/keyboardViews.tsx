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
  /** The screen has a bar below the scroll view, which covers the bottom safe area. */
  hasBottomBar?: boolean
  /** Minimum distance between the focused input and the bottom edge. */
  keyboardOffset?: number
  ref?: Ref<ComponentRef<typeof ScrollView>>
  /** Height of the content above the scroll view. */
  topOffset?: number
}

/** Whether the keyboard leaves no space for a header, as on turned phones. Browsers don't report keyboards. */
export const useIsHeaderInTheWay = () => false

/** Browsers scroll to the focused input themselves; `scrollPaddingBottom` keeps it above a bar. */
export function KeyboardAwareScrollView({
  hasBottomBar: _hasBarBelow,
  keyboardOffset = 0,
  style,
  topOffset: _topOffset,
  ...scrollProps
}: KeyboardAwareScrollViewProps) {
  const scrollPadding: object = {scrollPaddingBottom: keyboardOffset}
  return <ScrollView {...scrollProps} style={[style, scrollPadding]} />
}

/** A bar at the bottom of the screen that moves up with the keyboard. */
export function KeyboardBar(props: ViewProps & {ref?: Ref<HostInstance>}) {
  return <View {...props} />
}

/** Shrinks to end above the keyboard. */
export function KeyboardAvoidingView(props: KeyboardAvoidingViewProps) {
  return <AvoidingView {...props} />
}
