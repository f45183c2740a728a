import type {ViewStyle} from 'react-native'

/** Makes a pressable line of text large enough for a finger without changing the layout. */
export const lineTouchTarget: ViewStyle = {marginVertical: -12, paddingVertical: 12}

/** Minimum size of a touch target in points. */
const minTargetSize = 44

/** The `hitSlop` that extends a control of this size to the minimum touch target. */
export const getHitSlop = (size: number) => Math.max(0, (minTargetSize - size) / 2)
