import {Platform} from 'react-native'

/** A style that leaves no single word to the last line; on Android, `textBreakStrategy` does it. */
export const balancedLines: object | undefined = Platform.select({web: {textWrap: 'balance'}})
