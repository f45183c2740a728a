import type {ReactNode} from 'react'
import {
  type GestureResponderEvent,
  Platform,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import {usePress} from '@/ui/buttons/usePress'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {withOpacity} from '@/ui/look/withOpacity'

type ZorviCardProps = Omit<PressableProps, 'children' | 'hitSlop' | 'onPress' | 'style'> & {
  children?: ReactNode
  hideShadow?: boolean
  onPress?: (event: GestureResponderEvent) => void
  style?: StyleProp<ViewStyle>
}

export function ZorviCard({hideShadow = false, onPress, style, ...boxProps}: ZorviCardProps) {
  const press = usePress(onPress, usePressGuard())
  const cardStyle = [styles.card, !hideShadow && styles.shadow, style]

  // Screen readers treat a Pressable as one element, which would hide the controls inside.
  if (!onPress && !boxProps.onLongPress) return <View {...boxProps} style={cardStyle} />

  return <Pressable role="button" {...boxProps} onPress={press} style={cardStyle} />
}

const styles = StyleSheet.create({
  card: {
    backgroundColor: NewPalette.bg,
    borderColor: NewPalette.grey[100],
    borderRadius: StyleConstants.SPACING / 2,
    borderWidth: 1,
  },
  shadow: Platform.select<ViewStyle>({
    android: {elevation: 10, shadowColor: '#0005'},
    default: {boxShadow: `4px 4px 8px ${withOpacity(NewPalette.fg, 0.08)}`},
  }),
})
