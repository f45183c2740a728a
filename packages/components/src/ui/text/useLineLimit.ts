import {useSyncExternalStore} from 'react'
import {Dimensions, PixelRatio, type TextProps} from 'react-native'
import {createListeners} from '@/model/store/createListeners'

type Limit = Pick<TextProps, 'allowFontScaling' | 'maxFontSizeMultiplier' | 'numberOfLines'>

const listeners = createListeners()
let isFollowing = false

/** One ear for all texts: a screen holds hundreds. */
const follow = (onChange: () => void) => {
  if (!isFollowing) Dimensions.addEventListener('change', listeners.tell)
  isFollowing = true
  return listeners.subscribe(onChange)
}

const hasLargeLetters = () => PixelRatio.getFontScale() > 1.2

/**
 * How many lines a text may take. Large letters need more of them: what fits for most would be cut
 * for just those who read with difficulty. People change the size while the app is open.
 */
export const useLineLimit = ({
  allowFontScaling = true,
  maxFontSizeMultiplier,
  numberOfLines,
}: Limit) => {
  const isLarge = useSyncExternalStore(follow, hasLargeLetters)
  const isGrowing = isLarge && allowFontScaling && !maxFontSizeMultiplier
  return numberOfLines && isGrowing ? 2 * numberOfLines : numberOfLines
}
