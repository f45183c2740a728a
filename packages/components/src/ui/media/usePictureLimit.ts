import {useWindowDimensions} from 'react-native'

/**
 * For the picture above a page: on a phone that is held sideways it would fill the whole window. Phones
 * would keep the picture's shape and make a lower one narrower.
 */
export const usePictureLimit = () => ({
  maxHeight: useWindowDimensions().height / 2,
  minWidth: '100%' as const,
})
