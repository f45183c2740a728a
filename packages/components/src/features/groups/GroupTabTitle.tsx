import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The title of a section in the group tab, with an optional button. */
export function GroupTabTitle({Button, text}: {Button?: ReactNode; text: string}) {
  return (
    <View style={styles.row}>
      <ZorviTypography role="heading" style={styles.text} variant="title2-semibold">
        {text}
      </ZorviTypography>
      {Button}
    </View>
  )
}

const styles = StyleSheet.create({row: {...ViewStyles.Row, gap: 8}, text: {flexShrink: 1}})
