import {PixelRatio, type TextProps} from 'react-native'

type Limit = Pick<TextProps, 'allowFontScaling' | 'maxFontSizeMultiplier' | 'numberOfLines'>

/**
 * How many lines a text may take. Large letters need more of them: what fits for most would be cut
 * for just those who read with difficulty.
 */
export const lineLimit = ({
  allowFontScaling = true,
  maxFontSizeMultiplier,
  numberOfLines,
}: Limit) => {
  const isLarge = allowFontScaling && !maxFontSizeMultiplier && PixelRatio.getFontScale() > 1.2
  return numberOfLines && isLarge ? 2 * numberOfLines : numberOfLines
}
