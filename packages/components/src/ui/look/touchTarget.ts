import type {ViewStyle} from 'react-native'

/** Makes a pressable line of text as high as a finger needs, without taking more room. */
export const lineTouchTarget: ViewStyle = {marginVertical: -12, paddingVertical: 12}

/** What a fingertip covers, in points. */
const fingertip = 44

/** How far a control of this height or width must answer beyond its edges. */
export const getHitSlop = (size: number) => Math.max(0, (fingertip - size) / 2)
