import {isJapanese} from './isJapanese'

/** The separator between two texts on one line: Japanese doesn't use spaces. */
export const textSeparator = () => (isJapanese() ? '' : ' ')
