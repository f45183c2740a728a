import {memo} from 'react'
import {Platform, type StyleProp, StyleSheet, Text, View, type ViewStyle} from 'react-native'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'

export type GreenBadgeProps = {
  /** Screen reader text, for a bare number or dot. */
  accessibilityLabel?: string
  backgroundColor?: string
  borderRadius?: number
  color?: string
  containerStyle?: StyleProp<ViewStyle>
  size?: 'medium' | 'small' | 'smedium' | 'tiny'
  /** Omitted: the badge is a dot. */
  value?: number | string
}

const sizes = {
  medium: {fontSize: 16, minSide: 24, sideSpace: 8},
  small: {fontSize: 14, minSide: 20, sideSpace: 8},
  smedium: {fontSize: 10, minSide: 24, sideSpace: 8},
  tiny: {fontSize: 12, minSide: 16, sideSpace: 4},
}

// Browsers limit an absolutely positioned badge to the width of the icon, which cuts "9+" to "9".
const maxContentWidth: object | undefined = Platform.select({web: {width: 'max-content'}})

/** A pill with a count or a short text; red by default. */
export const GreenBadge = memo(function GreenBadge({
  accessibilityLabel,
  backgroundColor = NewPalette.error.base,
  borderRadius = StyleConstants.EXTRA_ROUNDNESS,
  color = NewPalette.bg,
  containerStyle,
  size = 'medium',
  value = '',
}: GreenBadgeProps) {
  const {fontSize, minSide, sideSpace} = sizes[size] ?? sizes.medium
  const text = value === 0 ? '' : String(value)
  const side = text === '' ? 12 : minSide
  const spacer = text.length > 1 && <Spacer size={sideSpace} />
  return (
    <View
      accessibilityLabel={accessibilityLabel}
      style={[
        {backgroundColor, borderRadius, minHeight: side, minWidth: side},
        maxContentWidth,
        containerStyle,
      ]}
    >
      {text !== '' && (
        <View style={[styles.content, {minHeight: side}]}>
          {spacer}
          <Text
            allowFontScaling={false}
            ellipsizeMode="clip"
            numberOfLines={1}
            style={[styles.text, {color, fontSize, lineHeight: fontSize + 3}]}
          >
            {text}
          </Text>
          {spacer}
        </View>
      )}
    </View>
  )
})

const styles = StyleSheet.create({
  content: {...ViewStyles.Row, justifyContent: 'center'},
  text: {
    ...TextStyles.body2,
    ...TextStyles.bold,
    ...TextStyles.center,
    textAlignVertical: 'center',
  },
})
