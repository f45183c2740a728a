import {type ReactNode, useContext} from 'react'
import {Platform, Pressable, StyleSheet, type ViewStyle} from 'react-native'
import {ReorderContext} from './ReorderContext'

/** Deselects the selected item when the user presses outside the items. */
export function ReorderDismissable({children}: {children?: ReactNode}) {
  const {enabled, onDismiss} = useContext(ReorderContext)
  if (!enabled) return children
  return (
    <Pressable accessible={false} onPress={onDismiss} style={styles.area} tabIndex={-1}>
      {children}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  area: {flex: 1, ...Platform.select<ViewStyle>({web: {cursor: 'auto'}})},
})
