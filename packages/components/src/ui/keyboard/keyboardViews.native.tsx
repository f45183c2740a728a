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
import {RoomBelowContext} from './RoomBelowContext'

export type KeyboardAwareScrollViewProps = ScrollViewProps & {
  /** A bar ends the screen below it, so that nothing of it lies under the system's. */
  hasBarBelow?: boolean
  /** Room kept between the focused input and the keyboard. */
  keyboardOffset?: number
  ref?: Ref<ComponentRef<typeof ScrollView>>
  /** Height of what stands above the scroll view. */
  topOffset?: number
}

/** A lower window has no room for a field between its header, the bar and the keyboard. */
const leastHeight = 600
/** The frame of a field reaches 16 below what is typed. */
const leastOffset = 24

/** What a content's style leaves below it. */
const readRoomBelow = (style: ScrollViewProps['contentContainerStyle']) => {
  const {
    padding = 0,
    paddingVertical = padding,
    paddingBottom = paddingVertical,
  } = StyleSheet.flatten(style) ?? {}
  return typeof paddingBottom === 'number' ? paddingBottom : 0
}

/** Keeps the focused input in sight, and its end above the system's bar. */
export function KeyboardAwareScrollView({
  contentContainerStyle,
  hasBarBelow = false,
  keyboardOffset = leastOffset,
  ref,
  // The library measures on screen what others must be told.
  topOffset: _topOffset,
  ...scrollProps
}: KeyboardAwareScrollViewProps) {
  const {bottom} = useSafeAreaInsets()
  const {height} = useWindowDimensions()
  const paddingBottom = readRoomBelow(contentContainerStyle) + (hasBarBelow ? 0 : bottom)
  return (
    <AwareScrollView
      keyboardShouldPersistTaps="handled"
      {...scrollProps}
      // Where no bar goes up with the keyboard, room for one would push the field under the header.
      bottomOffset={height >= leastHeight ? keyboardOffset : leastOffset}
      contentContainerStyle={[contentContainerStyle, {paddingBottom}]}
      // It hands out a scroll view with one operation more.
      ref={ref as Ref<KeyboardAwareScrollViewRef>}
    />
  )
}

/** A bar at the bottom edge that goes up with the keyboard, over what the screen shows there. */
export function KeyboardBar({ref, ...props}: ViewProps & {ref?: Ref<HostInstance>}) {
  const {bottom} = useSafeAreaInsets()
  const {height} = useWindowDimensions()
  const roomBelow = use(RoomBelowContext)
  // Its room for the system's bar stays behind the keyboard.
  return (
    <KeyboardStickyView
      {...props}
      enabled={height >= leastHeight}
      offset={{opened: bottom + roomBelow}}
      // Its types know the old kind of view only.
      ref={ref as ComponentProps<typeof KeyboardStickyView>['ref']}
    />
  )
}

/** Ends above the keyboard, wherever it stands on the screen. */
export function KeyboardAvoidingView(props: KeyboardAvoidingViewProps) {
  return <AvoidingView automaticOffset {...props} />
}
