import {type ComponentProps, type ComponentRef, type Ref, use} from 'react'
import {
  type HostInstance,
  type KeyboardAvoidingViewProps,
  type ScrollView,
  type ScrollViewProps,
  StyleSheet,
  useWindowDimensions,
  type ViewProps,
} from 'react-native'
import {
  KeyboardAvoidingView as AvoidingView,
  KeyboardAwareScrollView as AwareScrollView,
  type KeyboardAwareScrollViewRef,
  KeyboardStickyView,
} from 'react-native-keyboard-controller'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {SpaceBelowContext} from './SpaceBelowContext'

export type KeyboardAwareScrollViewProps = ScrollViewProps & {
  /** The screen has a bar below the scroll view, which covers the bottom safe area. */
  hasBottomBar?: boolean
  /** Minimum distance between the focused input and the keyboard. */
  keyboardOffset?: number
  ref?: Ref<ComponentRef<typeof ScrollView>>
  /** Height of the content above the scroll view. */
  topOffset?: number
}

/** In lower windows, there is no space for a field between the header, a bar and the keyboard. */
const minWindowHeight = 600
/** A field's border is 16 points below its text. */
const minKeyboardOffset = 24

/** Reads the bottom padding of a content style. */
const readBottomPadding = (style: ScrollViewProps['contentContainerStyle']) => {
  const {
    padding = 0,
    paddingVertical = padding,
    paddingBottom = paddingVertical,
  } = StyleSheet.flatten(style) ?? {}
  return typeof paddingBottom === 'number' ? paddingBottom : 0
}

/** Scrolls to keep the focused input visible, and ends above the bottom safe area. */
export function KeyboardAwareScrollView({
  contentContainerStyle,
  hasBottomBar = false,
  keyboardOffset = minKeyboardOffset,
  ref,
  // The library measures the offset itself.
  topOffset: _topOffset,
  ...scrollProps
}: KeyboardAwareScrollViewProps) {
  const {bottom} = useSafeAreaInsets()
  const {height} = useWindowDimensions()
  const paddingBottom = readBottomPadding(contentContainerStyle) + (hasBottomBar ? 0 : bottom)
  return (
    <AwareScrollView
      keyboardShouldPersistTaps="handled"
      {...scrollProps}
      // In low windows, `KeyboardBar` stays down, so no space is needed for it.
      bottomOffset={height >= minWindowHeight ? keyboardOffset : minKeyboardOffset}
      contentContainerStyle={[contentContainerStyle, {paddingBottom}]}
      // The library's ref type has one more method.
      ref={ref as Ref<KeyboardAwareScrollViewRef>}
    />
  )
}

/** A bar at the bottom of the screen that moves up with the keyboard. */
export function KeyboardBar({ref, ...props}: ViewProps & {ref?: Ref<HostInstance>}) {
  const {bottom} = useSafeAreaInsets()
  const {height} = useWindowDimensions()
  const spaceBelow = use(SpaceBelowContext)
  // While the keyboard is open, the bar's bottom safe area is hidden behind it.
  return (
    <KeyboardStickyView
      {...props}
      enabled={height >= minWindowHeight}
      offset={{opened: bottom + spaceBelow}}
      // The library's type expects the old type of View refs.
      ref={ref as ComponentProps<typeof KeyboardStickyView>['ref']}
    />
  )
}

/** Shrinks to end above the keyboard, wherever it is on the screen. */
export function KeyboardAvoidingView(props: KeyboardAvoidingViewProps) {
  return <AvoidingView automaticOffset {...props} />
}
