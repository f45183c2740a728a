import {isJapanese} from './isJapanese'

/** What stands between two texts on one line: Japanese has no blanks. */
export const textGap = () => (isJapanese() ? '' : ' ')
