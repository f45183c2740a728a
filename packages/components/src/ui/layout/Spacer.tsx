import {View} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

export function Spacer({size = StyleConstants.SPACING}: {size?: number}) {
  return <View style={{height: size, width: size}} />
}
