import {useIsFocused} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {hiddenStyle} from '@/ui/look/hiddenStyle'

/**
 * In browsers, screens below the open one would stay visible, and reachable by screen readers and
 * keyboard. They keep their size, because lists would lose their scroll position. Native navigators
 * hide screens themselves.
 */
export function HiddenWhenCovered({children}: {children: ReactNode}) {
  const isHidden = !useIsFocused() && Platform.OS === 'web'
  return <View style={isHidden ? styles.hidden : styles.shown}>{children}</View>
}

const styles = StyleSheet.create({
  hidden: {flex: 1, ...hiddenStyle},
  shown: {flex: 1},
})
