import {useSyncExternalStore} from 'react'
import {Dimensions, PixelRatio, type TextProps} from 'react-native'
import {createListeners} from '@/model/store/createListeners'

type Limit = Pick<TextProps, 'allowFontScaling' | 'maxFontSizeMultiplier' | 'numberOfLines'>

const listeners = createListeners()
let isFollowing = false

/** All texts share one listener: a screen has hundreds. */
const follow = (onChange: () => void) => {
  if (!isFollowing) Dimensions.addEventListener('change', listeners.notify)
  isFollowing = true
  return listeners.subscribe(onChange)
}

const hasLargeLetters = () => PixelRatio.getFontScale() > 1.2

/**
 * The number of lines for a text. It doubles with a large font size, which the user may change while the app
 * is open.
 */
export const useNumberOfLines = ({
  allowFontScaling = true,
  maxFontSizeMultiplier,
  numberOfLines,
}: Limit) => {
  const isLarge = useSyncExternalStore(follow, hasLargeLetters)
  const isGrowing = isLarge && allowFontScaling && !maxFontSizeMultiplier
  return numberOfLines && isGrowing ? 2 * numberOfLines : numberOfLines
}
