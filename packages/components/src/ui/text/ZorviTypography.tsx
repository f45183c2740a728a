import {useMemo} from 'react'
import {Platform, Text, type TextProps, type TextStyle} from 'react-native'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {NewPalette} from '@/ui/look/palette'
import {useNumberOfLines} from './useNumberOfLines'
import {TypographyVariant, type TypographyVariantName} from './typographyVariants'

export type ZorviTypographyProps = TextProps & {
  align?: TextStyle['textAlign']
  color?: string
  /** The link's URL, which browsers show and can open in a new tab. */
  href?: string
  variant?: TypographyVariantName
}

/** Titles of screens and modals are level 1, smaller headings level 2. */
const getHeadingLevel = (variant: TypographyVariantName) =>
  /^(heading|title1)/.test(variant) ? 1 : 2

export function ZorviTypography({
  align = 'left',
  color = NewPalette.fg,
  role,
  style,
  variant = 'body1-regular',
  ...textProps
}: ZorviTypographyProps) {
  const styles = useMemo(
    () => [TypographyVariant[variant], {color, textAlign: align}, style],
    [align, color, style, variant],
  )
  const numberOfLines = useNumberOfLines(textProps)
  // Pressable text without a URL gets the button role, so that it can be pressed by keyboard. Within a sentence,
  // Android's screen reader only finds links, the default role there.
  const isButton = textProps.onPress && !textProps.href && Platform.OS !== 'android'
  const isHeading = role === 'heading' && !isButton
  // On Android, React Native's Text ignores `aria-live`, and these roles aren't read when the text appears.
  const isLive = textProps['aria-live'] === 'polite' || role === 'alert' || role === 'status'
  return (
    <Text
      {...(isLive && liveRegion)}
      {...(isHeading && {'aria-level': getHeadingLevel(variant)})}
      {...textProps}
      numberOfLines={numberOfLines}
      role={isButton ? 'button' : role}
      style={styles}
    />
  )
}
