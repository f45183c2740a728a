import {useMemo} from 'react'
import {Text, type TextProps, type TextStyle} from 'react-native'
import {NewPalette} from '../look/palette'
import {TypographyVariant, type TypographyVariantName} from './typographyVariants'

export type ZorviTypographyProps = TextProps & {
  align?: TextStyle['textAlign']
  color?: string
  variant?: TypographyVariantName
}

export function ZorviTypography({
  align = 'left',
  color = NewPalette.fg,
  style,
  variant = 'body1-regular',
  ...textProps
}: ZorviTypographyProps) {
  const styles = useMemo(
    () => [TypographyVariant[variant], {color, textAlign: align}, style],
    [align, color, style, variant],
  )
  return <Text {...textProps} style={styles} />
}
