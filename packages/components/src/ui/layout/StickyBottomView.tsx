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
  /** Style of the view around the children, to match the width of the screen's column. */
  buttonContainerStyle?: StyleProp<ViewStyle>
  children?: ReactNode
  /** Reports the children's height, which the content needs as bottom padding. */
  onLayout?: (event: LayoutChangeEvent) => void
  style?: StyleProp<ViewStyle>
  /** Has no effect: the bar always stays inside its screen. */
  usePortalForWeb?: boolean
  visible?: boolean
}

/** A bar fixed to the bottom of the screen, or to the top of the open keyboard. */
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
