import type {StyleProp, TextStyle} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export function TextHeader({style, title}: {style?: StyleProp<TextStyle>; title?: string}) {
  return (
    <ZorviTypography
      color={NewPalette.grey[990]}
      ellipsizeMode="tail"
      // The title is large already, and has to fit in one line: the bar has a fixed height.
      allowFontScaling={false}
      numberOfLines={1}
      role="heading"
      {...pageTitle}
      style={style}
      variant="title1-bold"
    >
      {title}
    </ZorviTypography>
  )
}

/** The heading level would otherwise depend on the text variant. */
const pageTitle: object = {'aria-level': 1}
