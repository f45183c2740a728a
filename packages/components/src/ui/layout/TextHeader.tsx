import type {StyleProp, TextStyle} from 'react-native'
import {NewPalette} from '../look/palette'
import {ZorviTypography} from '../text/ZorviTypography'

export function TextHeader({style, title}: {style?: StyleProp<TextStyle>; title?: string}) {
  return (
    <ZorviTypography
      color={NewPalette.grey[990]}
      ellipsizeMode="tail"
      numberOfLines={1}
      role="heading"
      style={style}
      variant="title1-bold"
    >
      {title}
    </ZorviTypography>
  )
}
