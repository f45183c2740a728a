import type {ReactNode} from 'react'
import {ScrollView, StyleSheet} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

/** For stories that are a part of a screen which scrolls. */
export const Scrolling = ({children}: {children: ReactNode}) => (
  <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
)

const styles = StyleSheet.create({content: {padding: StyleConstants.SPACING}})
