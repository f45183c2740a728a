import {useIsFocused} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {StyleSheet} from 'react-native'
import {FocusedWhenOpen} from '../../ui/focus/FocusedWhenOpen'

/** A screen as a page: its main part, found by the keyboard as soon as it opens. */
export const OpenScreen = ({children}: {children: ReactNode}) => (
  <FocusedWhenOpen isMain isOpen={useIsFocused()} style={styles.screen}>
    {children}
  </FocusedWhenOpen>
)

const styles = StyleSheet.create({screen: {flex: 1}})
