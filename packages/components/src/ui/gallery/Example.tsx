import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** A control in one state, with the state's name above. */
export function Example({children, title}: {children: ReactNode; title: string}) {
  return (
    <View style={styles.example}>
      <ZorviTypography color={NewPalette.grey[500]} variant="caption-medium">
        {title}
      </ZorviTypography>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  example: {gap: StyleConstants.SPACING / 2, paddingVertical: StyleConstants.SPACING / 2},
})
