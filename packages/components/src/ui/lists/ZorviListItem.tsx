import ChevronRight from 'lucide-react-native/icons/chevron-right'
import type {ReactNode} from 'react'
import {
  type StyleProp,
  StyleSheet,
  type TextProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ZorviListItemProps = {
  chevron?: boolean
  descriptionEllipsizeMode?: TextProps['ellipsizeMode']
  descriptionNumberOfLines?: number
  leftElement?: ReactNode
  onPress?: () => void
  primaryText: string
  primaryTextStyle?: StyleProp<TextStyle>
  rightElement?: ReactNode
  secondaryText?: string
  secondaryTextStyle?: StyleProp<TextStyle>
  style?: StyleProp<ViewStyle>
  testID?: string
}

/** A row with a label, its value and an optional element on the right. */
export function ZorviListItem({
  chevron = false,
  descriptionEllipsizeMode,
  descriptionNumberOfLines,
  leftElement,
  onPress,
  primaryText,
  primaryTextStyle,
  rightElement,
  secondaryText,
  secondaryTextStyle,
  style,
  testID,
}: ZorviListItemProps) {
  const content = (
    <>
      {leftElement}
      <View style={styles.texts}>
        <ZorviTypography style={primaryTextStyle} variant="body1-medium">
          {primaryText}
        </ZorviTypography>
        {secondaryText ? (
          <ZorviTypography
            color={NewPalette.grey[950]}
            ellipsizeMode={descriptionEllipsizeMode}
            numberOfLines={descriptionNumberOfLines}
            selectable={!onPress}
            style={secondaryTextStyle}
            variant="body2-regular"
          >
            {secondaryText}
          </ZorviTypography>
        ) : null}
      </View>
      {rightElement ?? (chevron && <ChevronRight color={NewPalette.grey[500]} size={24} />)}
    </>
  )
  // No button role without an action.
  return onPress ? (
    <FadingPressable onPress={onPress} role="button" style={[styles.row, style]} testID={testID}>
      {content}
    </FadingPressable>
  ) : (
    <View style={[styles.row, style]} testID={testID}>
      {content}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, gap: StyleConstants.SPACING, minHeight: 48, paddingVertical: 8},
  texts: {flex: 1},
})
