import type {ReactNode} from 'react'
import {ScrollView, StyleSheet} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

/** For stories that need to be inside a ScrollView. */
export const Scrolling = ({children}: {children: ReactNode}) => (
  <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
)

const styles = StyleSheet.create({content: {padding: StyleConstants.SPACING}})
