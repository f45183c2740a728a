import type {TextStyle} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'

const variant = (fontSize: number, weight?: 500 | 600 | 700): TextStyle => ({
  fontFamily: StyleConstants.FONT_FAMILY,
  fontSize,
  lineHeight: fontSize * 1.4,
  ...(weight && TextStyles[weight]),
})

export const TypographyVariant = {
  'body1-medium': variant(16, 500),
  'body1-regular': variant(16),
  'body1-semibold': variant(16, 600),
  'body2-medium': variant(14, 500),
  'body2-regular': variant(14),
  'body2-semibold': variant(14, 600),
  'caption-medium': variant(12, 500),
  'caption-regular': variant(12),
  'heading1-bold': variant(26, 700),
  'heading1-semibold': variant(26, 600),
  'heading2-bold': variant(24, 700),
  'heading2-semibold': variant(24, 600),
  'title1-bold': variant(22, 700),
  'title1-semibold': variant(22, 600),
  'title2-bold': variant(18, 700),
  'title2-semibold': variant(18, 600),
}

export type TypographyVariantName = keyof typeof TypographyVariant
