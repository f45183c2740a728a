import {StyleSheet} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export function SectionLabel({children}: {children: string}) {
  return (
    <ZorviTypography role="heading" style={styles.label} variant="title2-semibold">
      {children}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({
  label: {paddingBottom: 8, paddingHorizontal: StyleConstants.SPACING},
})
