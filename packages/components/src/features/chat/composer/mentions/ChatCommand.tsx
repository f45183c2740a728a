import {StyleSheet, View} from 'react-native'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type CommandProps = {
  command: string
  description: string
  onPress: () => void
  subText: string
  /** Draws a line below the suggested people above it. */
  suggestions: boolean
  testID?: string
}

/** A command in the mention panel, below the suggested people. */
export function ChatCommand({
  command,
  description,
  onPress,
  subText,
  suggestions,
  testID,
}: CommandProps) {
  return (
    <FadingPressable
      onPress={onPress}
      role="button"
      style={[styles.command, suggestions && styles.below]}
      testID={testID}
    >
      <View style={styles.line}>
        <ZorviTypography variant="body1-medium">{command}</ZorviTypography>
        <ZorviTypography
          align="right"
          color={NewPalette.grey[500]}
          numberOfLines={1}
          style={styles.subText}
          variant="body2-regular"
        >
          {subText}
        </ZorviTypography>
      </View>
      <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
        {description}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  below: {borderTopColor: NewPalette.grey[200], borderTopWidth: 1},
  command: {gap: 2, paddingHorizontal: 16, paddingVertical: 10},
  line: {...ViewStyles.Row, gap: 12},
  subText: {flex: 1},
})
