import type {ViewStyle} from 'react-native'

/** Extends the touch area of a small button by padding: React Native Web ignores `hitSlop`. */
export const touchPadding = (points: number): ViewStyle => ({margin: -points, padding: points})
