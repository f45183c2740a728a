import {Platform} from 'react-native'

/**
 * Avoids a single word on the last line, and breaks words that are too long. Android uses `textBreakStrategy`
 * instead.
 */
export const balancedLines: object | undefined = Platform.select({
  web: {overflowWrap: 'anywhere', textWrap: 'balance'},
})
