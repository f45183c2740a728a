import {Platform} from 'react-native'

export const isPad = Platform.OS === 'ios' && Platform.isPad
