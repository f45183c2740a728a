import {useMemo} from 'react'
import {Text, type TextProps, type TextStyle} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {useLineLimit} from './useLineLimit'
import {TypographyVariant, type TypographyVariantName} from './typographyVariants'

export type ZorviTypographyProps = TextProps & {
  align?: TextStyle['textAlign']
  color?: string
  /** Where a press leads, for a browser to tell and to open elsewhere. */
  href?: string
  variant?: TypographyVariantName
}

/** Screens and windows have titles; what stands in larger letters within them are their parts. */
const headingLevel = (variant: TypographyVariantName) => (/^(heading|title1)/.test(variant) ? 1 : 2)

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
  const numberOfLines = useLineLimit(textProps)
  // What leads to no address is a button: a keyboard can press it.
  const isButton = textProps.onPress && !textProps.href
  const isHeading = role === 'heading' && !isButton
  return (
    <Text
      {...(isHeading && {'aria-level': headingLevel(variant)})}
      {...textProps}
      numberOfLines={numberOfLines}
      role={isButton ? 'button' : role}
      style={styles}
    />
  )
}
