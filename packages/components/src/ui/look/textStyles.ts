import {Platform, type TextStyle} from 'react-native'
import {NewPalette} from './palette'
import {StyleConstants} from './styleConstants'

// Android's Roboto has no medium and semibold weights: both would render as regular.
const isAndroid = Platform.OS === 'android'

const base: TextStyle = {color: NewPalette.fg, fontFamily: StyleConstants.FONT_FAMILY}
const bold: TextStyle = {...base, fontWeight: 'bold'}

/** To be combined in style arrays. */
export const TextStyles = {
  500: {fontWeight: isAndroid ? '700' : '500'},
  600: {fontWeight: isAndroid ? '700' : '600'},
  700: {fontWeight: '700'},
  body0: {...base, fontSize: 18, lineHeight: 21.1},
  body1: {...base, fontSize: 16, lineHeight: 24},
  body2: {...base, fontSize: 14},
  body3: {...base, fontSize: 11},
  bold: {fontWeight: 'bold'},
  caption: {...base, fontSize: 12},
  center: {textAlign: 'center'},
  error: {color: NewPalette.error.base},
  h1: {...bold, fontSize: 80},
  h2: {...bold, fontSize: 60},
  h3: {...bold, fontSize: 48},
  h4: {...bold, fontSize: 30},
  h5: {...bold, fontSize: 24},
  h6: {...bold, fontSize: 20, lineHeight: 28},
  link: {color: NewPalette.secondary.base, fontWeight: 'bold'},
  medium: {fontWeight: '500'},
  semibold: {fontWeight: '600'},
  subtext: {
    ...base,
    color: NewPalette.grey[500],
    fontSize: 14,
    fontWeight: '500',
    lineHeight: 19.6,
  },
  subtitle1: {...bold, color: NewPalette.grey[500], fontSize: 16},
  subtitle2: {...bold, fontSize: 14},
  title2: {...base, fontSize: 18},
  title3: {...base, fontSize: 18},
} satisfies Record<string, TextStyle>
