import {StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** A description and a value, connected by a thin line. */
export const LineItem = ({
  color = NewPalette.grey[500],
  description,
  isStrong = false,
  value,
}: {
  /** color of the value */
  color?: string
  description: string
  /** Shows the value in semibold. */
  isStrong?: boolean
  value: string
}) => (
  <View style={styles.line}>
    <ZorviTypography color={NewPalette.grey[500]} style={styles.text} variant="body2-regular">
      {description}
    </ZorviTypography>
    <View style={styles.rule} />
    <ZorviTypography
      align="right"
      color={color}
      style={styles.text}
      variant={isStrong ? 'body2-semibold' : 'body2-regular'}
    >
      {value}
    </ZorviTypography>
  </View>
)

const styles = StyleSheet.create({
  line: {...ViewStyles.Row, gap: 8, width: '100%'},
  rule: {backgroundColor: NewPalette.grey[200], flex: 1, height: 0.5},
  // Lets large font sizes wrap.
  text: {flexShrink: 1},
})
