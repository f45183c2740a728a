import {useIsFocused} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {unseen} from '@/ui/look/unseen'

/**
 * A browser would draw, read out and tab through the screens that lie behind the open one. They keep
 * their size, without which lists lose their place. Phones' navigators hide screens themselves.
 */
export function HiddenWhenCovered({children}: {children: ReactNode}) {
  const isHidden = !useIsFocused() && Platform.OS === 'web'
  return <View style={isHidden ? styles.hidden : styles.shown}>{children}</View>
}

const styles = StyleSheet.create({
  hidden: {flex: 1, ...unseen},
  shown: {flex: 1},
})
