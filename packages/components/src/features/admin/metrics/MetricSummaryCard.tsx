import type {LucideIcon} from 'lucide-react-native'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {SkeletonText} from '@/ui/skeletons/skeletons'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type MetricSummaryCardProps = {
  /** Read by screen readers instead of the two lines. */
  accessibilityLabel: string
  dataLoaded: boolean
  icon: LucideIcon
  line1: string
  line2?: ReactNode
  onPress: () => void
  testID: string
}

/** A metric and its change. Opens the details. */
export function MetricSummaryCard({
  accessibilityLabel,
  dataLoaded,
  icon: Icon,
  line1,
  line2,
  onPress,
  testID,
}: MetricSummaryCardProps) {
  return (
    <FadingPressable
      accessibilityLabel={dataLoaded ? accessibilityLabel : undefined}
      aria-busy={!dataLoaded}
      onPress={onPress}
      role="button"
      style={styles.card}
      testID={testID}
    >
      <View style={styles.tile}>
        <Icon color={NewPalette.white} size={24} />
      </View>
      <View style={styles.lines}>
        {dataLoaded ? (
          <>
            <ZorviTypography variant="title2-semibold">{line1}</ZorviTypography>
            <ZorviTypography variant="body2-medium">{line2}</ZorviTypography>
          </>
        ) : (
          <>
            <PlaceholderText />
            <PlaceholderText style={styles.shorter} />
          </>
        )}
      </View>
      <ChevronRight color={NewPalette.fg} size={24} />
    </FadingPressable>
  )
}

/** Skeleton of a text line. */
export function PlaceholderText({style}: {style?: StyleProp<ViewStyle>}) {
  return <SkeletonText style={style} />
}

const styles = StyleSheet.create({
  card: {...ViewStyles.Row, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  // The same height with texts and with skeletons.
  lines: {flex: 1, gap: 2, justifyContent: 'center', minHeight: 47},
  shorter: {marginTop: 6, width: '60%'},
  tile: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.primary.base,
    borderRadius: StyleConstants.ROUNDNESS,
    height: 48,
    justifyContent: 'center',
    width: 48,
  },
})
