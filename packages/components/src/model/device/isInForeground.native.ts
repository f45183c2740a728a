import {AppState} from 'react-native'

export const isInForeground = (): boolean => AppState.currentState !== 'background'
