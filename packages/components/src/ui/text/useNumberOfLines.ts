import {useSyncExternalStore} from 'react'
import {Dimensions, PixelRatio, type TextProps} from 'react-native'
import {createListeners} from '@/model/store/createListeners'

type Limit = Pick<TextProps, 'allowFontScaling' | 'maxFontSizeMultiplier' | 'numberOfLines'>

const listeners = createListeners()
let isListening = false

/** All texts share one listener: a screen has hundreds. */
const subscribe = (onChange: () => void) => {
  if (!isListening) Dimensions.addEventListener('change', listeners.notify)
  isListening = true
  return listeners.subscribe(onChange)
}

const hasLargeFont = () => PixelRatio.getFontScale() > 1.2

/**
 * The number of lines for a text. It doubles with a large font size, which the user may change while the app
 * is open.
 */
export const useNumberOfLines = ({
  allowFontScaling = true,
  maxFontSizeMultiplier,
  numberOfLines,
}: Limit) => {
  const isLarge = useSyncExternalStore(subscribe, hasLargeFont)
  const isScaled = isLarge && allowFontScaling && !maxFontSizeMultiplier
  return numberOfLines && isScaled ? 2 * numberOfLines : numberOfLines
}
