import type {ViewStyle} from 'react-native'

/** Room around a small button that belongs to it: a browser doesn't know `hitSlop`. */
export const touchRoom = (points: number): ViewStyle => ({margin: -points, padding: points})
