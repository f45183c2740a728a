import {Platform} from 'react-native'

/**
 * A style that leaves no single word to the last line; on Android, `textBreakStrategy` does it. A word
 * that is wider than the screen breaks, too.
 */
export const balancedLines: object | undefined = Platform.select({
  web: {overflowWrap: 'anywhere', textWrap: 'balance'},
})
