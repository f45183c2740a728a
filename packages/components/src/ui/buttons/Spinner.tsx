import {ActivityIndicator, type ActivityIndicatorProps} from 'react-native'
import {useZorviConfig} from '../../config/ZorviConfigContext'
import {NewPalette} from '../look/palette'

export function Spinner({color = NewPalette.fg, ...indicatorProps}: ActivityIndicatorProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  return <ActivityIndicator {...indicatorProps} animating={!ANIMATIONS_DISABLED} color={color} />
}
