import type {ReactNode} from 'react'
import {
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {KeyboardBar} from '@/ui/keyboard/keyboardViews'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useBottomBar} from './bottomBars'

type StickyBottomViewProps = {
  /** Styles the column that holds the children, to be as wide as the screen's. */
  buttonContainerStyle?: StyleProp<ViewStyle>
  children?: ReactNode
  /** Reports the children's height, for the room that the content leaves under itself. */
  onLayout?: (event: LayoutChangeEvent) => void
  style?: StyleProp<ViewStyle>
  /** Some callers ask for the bar to stay in its screen; it always does. */
  usePortalForWeb?: boolean
  visible?: boolean
}

/** A bar pinned to the bottom of the screen, or to the open keyboard, over the screen's content. */
export function StickyBottomView({
  buttonContainerStyle,
  children,
  onLayout,
  style,
  visible = true,
}: StickyBottomViewProps) {
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  if (!visible) return null
  return (
    <KeyboardBar ref={bar} style={[styles.bar, {paddingBottom: bottom}, style]}>
      <View onLayout={onLayout} style={[styles.column, buttonContainerStyle]}>
        {children}
      </View>
    </KeyboardBar>
  )
}

const styles = StyleSheet.create({
  bar: {
    backgroundColor: NewPalette.bg,
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    bottom: 0,
    left: 0,
    position: 'absolute',
    right: 0,
  },
  column: {alignSelf: 'center', maxWidth: StyleConstants.BREAKPOINT_XS, width: '100%'},
})
