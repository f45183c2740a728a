import {useWindowDimensions} from 'react-native'

/**
 * Limits the height of the image at the top of a page, which would fill the window in landscape. `minWidth`
 * keeps React Native from narrowing the image to preserve its aspect ratio.
 */
export const useMaxImageHeight = () => ({
  maxHeight: useWindowDimensions().height / 2,
  minWidth: '100%' as const,
})
