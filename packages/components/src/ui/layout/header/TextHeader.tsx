import {type StyleProp, StyleSheet, type TextStyle, useWindowDimensions} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** From here on down a title and a button beside it need smaller letters. */
const smallWindow = 360

export function TextHeader({style, title}: {style?: StyleProp<TextStyle>; title?: string}) {
  const isSmall = useWindowDimensions().width < smallWindow
  return (
    <ZorviTypography
      color={NewPalette.grey[990]}
      ellipsizeMode="tail"
      // The bar keeps its height, and cut after a word or two a title says nothing.
      maxFontSizeMultiplier={1.4}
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

/** Also where its letters are small. */
const pageTitle: object = {'aria-level': 1}

// Nine Japanese letters and a button beside them just fit.
const styles = StyleSheet.create({small: {fontSize: 17}})
