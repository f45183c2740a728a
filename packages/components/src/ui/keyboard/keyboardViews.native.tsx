import {type ComponentProps, type ComponentRef, type Ref, use, useEffect, useState} from 'react'
import {
  type HostInstance,
  Keyboard,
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
  useKeyboardState,
} from 'react-native-keyboard-controller'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {isPad} from './isPad'
import {minWindowHeight} from './minWindowHeight'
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

/** Whether the keyboard leaves no space for a header, as on turned phones. */
export const useIsHeaderInTheWay = () => {
  const {height} = useWindowDimensions()
  const isOpen = useKeyboardState(({isVisible}) => isVisible)
  return isOpen && height < minWindowHeight
}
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

/** The next screen starts with it, so that its first movement is right. */
let latestFrame = {bottom: 0, height: Infinity}

/**
 * The library expects the whole keyboard to be in the window. On iPads, only its top edge is if a hardware
 * keyboard is connected, and windows may end above the bottom of the screen.
 */
const useKeyboardFrame = () => {
  const {height: windowHeight} = useWindowDimensions()
  const [{bottom, height}, setFrame] = useState(latestFrame)
  useEffect(() => {
    if (!isPad) return undefined
    const subscription = Keyboard.addListener('keyboardWillShow', ({endCoordinates}) => {
      const frame = {
        bottom: endCoordinates.screenY + endCoordinates.height,
        height: endCoordinates.height,
      }
      if (latestFrame.bottom !== frame.bottom || latestFrame.height !== frame.height) {
        latestFrame = frame
      }
      setFrame(latestFrame)
    })
    return () => subscription.remove()
  }, [])
  // When the iPad is turned, the keyboard's new frame may arrive before the window's new height.
  const hidden = Math.max(0, Math.round(bottom - windowHeight))
  return {height, /** Height of the part below the window's bottom edge. */ hidden}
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
  const {hidden} = useKeyboardFrame()
  const paddingBottom = readBottomPadding(contentContainerStyle) + (hasBottomBar ? 0 : bottom)
  return (
    <AwareScrollView
      keyboardShouldPersistTaps="handled"
      {...scrollProps}
      // In low windows, `KeyboardBar` stays down, so no space is needed for it.
      bottomOffset={(height >= minWindowHeight ? keyboardOffset : minKeyboardOffset) - hidden}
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
  const keyboard = useKeyboardFrame()
  // While the keyboard is open, the bar's bottom safe area is hidden behind it.
  return (
    <KeyboardStickyView
      {...props}
      enabled={height >= minWindowHeight}
      offset={{opened: Math.min(keyboard.height, bottom + spaceBelow + keyboard.hidden)}}
      // The library's type expects the old type of View refs.
      ref={ref as ComponentProps<typeof KeyboardStickyView>['ref']}
    />
  )
}

/** Shrinks to end above the keyboard, wherever it is on the screen. */
export function KeyboardAvoidingView({
  keyboardVerticalOffset = 0,
  ...props
}: KeyboardAvoidingViewProps) {
  const {hidden} = useKeyboardFrame()
  return (
    <AvoidingView
      automaticOffset
      {...props}
      keyboardVerticalOffset={keyboardVerticalOffset - hidden}
    />
  )
}
