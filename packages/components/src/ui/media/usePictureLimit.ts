import {useWindowDimensions} from 'react-native'

/** For the picture above a page: on a phone that is held sideways it would fill the whole window. */
export const usePictureLimit = () => ({maxHeight: useWindowDimensions().height / 2})
