import type {ComponentRef, Ref} from 'react'
import type {KeyboardAvoidingViewProps, ScrollView, ScrollViewProps} from 'react-native'
import {
  KeyboardAvoidingView as AvoidingView,
  KeyboardAwareScrollView as AwareScrollView,
  type KeyboardAwareScrollViewRef,
} from 'react-native-keyboard-controller'

export type KeyboardAwareScrollViewProps = ScrollViewProps & {
  /** Room kept between the focused input and the keyboard. */
  keyboardOffset?: number
  ref?: Ref<ComponentRef<typeof ScrollView>>
  /** Height of what stands above the scroll view. */
  topOffset?: number
}

/** Keeps the focused input in sight. */
export function KeyboardAwareScrollView({
  keyboardOffset = 0,
  ref,
  // The library measures on screen what others must be told.
  topOffset: _topOffset,
  ...scrollProps
}: KeyboardAwareScrollViewProps) {
  return (
    <AwareScrollView
      {...scrollProps}
      bottomOffset={keyboardOffset}
      // It hands out a scroll view with one operation more.
      ref={ref as Ref<KeyboardAwareScrollViewRef>}
    />
  )
}

/** Ends above the keyboard. */
export function KeyboardAvoidingView(props: KeyboardAvoidingViewProps) {
  return <AvoidingView {...props} />
}
