import {useMemo} from 'react'
import {Text, type TextProps, type TextStyle} from 'react-native'
import {NewPalette} from '../look/palette'
import {lineLimit} from './lineLimit'
import {TypographyVariant, type TypographyVariantName} from './typographyVariants'

export type ZorviTypographyProps = TextProps & {
  align?: TextStyle['textAlign']
  color?: string
  /** Where a press leads, for a browser to tell and to open elsewhere. */
  href?: string
  variant?: TypographyVariantName
}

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
  // What leads to no address is a button: a keyboard can press it.
  const isButton = textProps.onPress && !textProps.href
  return (
    <Text
      {...textProps}
      numberOfLines={lineLimit(textProps)}
      role={isButton ? 'button' : role}
      style={styles}
    />
  )
}
