import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

const breakpoints = {
  md: StyleConstants.BREAKPOINT_MD,
  sm: StyleConstants.BREAKPOINT_SM,
  xs: StyleConstants.BREAKPOINT_XS,
}

type ZorviContainerProps = {
  children?: ReactNode
  /** Points or a breakpoint; default: no limit. */
  maxWidth?: keyof typeof breakpoints | number
  style?: StyleProp<ViewStyle>
}

/** A centred column with a maximum width. */
export function ZorviContainer({children, maxWidth, style}: ZorviContainerProps) {
  const limit = typeof maxWidth === 'string' ? breakpoints[maxWidth] : maxWidth
  return (
    <View style={styles.outer}>
      <View style={[styles.inner, {maxWidth: limit ?? '100%'}, style]}>{children}</View>
    </View>
  )
}

const styles = StyleSheet.create({
  inner: {flex: 1, width: '100%'},
  outer: {alignItems: 'center', flex: 1, width: '100%'},
})
