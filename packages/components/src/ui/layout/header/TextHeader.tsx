import {type StyleProp, StyleSheet, type TextStyle, useWindowDimensions} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Below this window width, titles use a smaller font. */
const narrowWindow = 360

export function TextHeader({style, title}: {style?: StyleProp<TextStyle>; title?: string}) {
  const isSmall = useWindowDimensions().width < narrowWindow
  return (
    <ZorviTypography
      color={NewPalette.grey[990]}
      ellipsizeMode="tail"
      // The title is large already, and has to fit in one line: the bar has a fixed height.
      allowFontScaling={false}
      numberOfLines={1}
      role="heading"
      {...pageTitle}
      style={[isSmall && styles.small, style]}
      variant={isSmall ? 'title2-bold' : 'title1-bold'}
    >
      {title}
    </ZorviTypography>
  )
}

/** The heading level would otherwise depend on the text variant. */
const pageTitle: object = {'aria-level': 1}

// Fits nine Japanese characters next to a button.
const styles = StyleSheet.create({small: {fontSize: 17}})
