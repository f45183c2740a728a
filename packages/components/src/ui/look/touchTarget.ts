import type {ViewStyle} from 'react-native'

/** Makes a pressable line of text as high as a finger needs, without taking more room. */
export const lineTouchTarget: ViewStyle = {marginVertical: -12, paddingVertical: 12}
