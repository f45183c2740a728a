import font from '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/MaterialCommunityIcons.ttf'
import createIconSet from '@expo/vector-icons/createIconSet'
import {type ComponentProps, createElement} from 'react'

/**
 * Code points of the icons that the app uses. To add one, look it up in the library's
 * `glyphmaps/MaterialCommunityIcons.json`.
 */
const glyphs = {
  account: 0xf0004,
  'account-multiple': 0xf000e,
  'account-outline': 0xf0013,
  'alert-circle': 0xf0028,
  apple: 0xf0035,
  calendar: 0xf00ed,
  check: 0xf012c,
  'check-circle': 0xf05e0,
  'check-circle-outline': 0xf05e1,
  'checkbox-blank-outline': 0xf0131,
  'checkbox-marked': 0xf0132,
  close: 0xf0156,
  'close-circle': 0xf0159,
  'content-copy': 0xf018f,
  delete: 0xf01b4,
  'eye-off-outline': 0xf06d1,
  'gender-female': 0xf029c,
  'gender-male': 0xf029d,
  'gender-non-binary': 0xf1140,
  heart: 0xf02d1,
  'image-move': 0xf09f8,
  instagram: 0xf02fe,
  magnify: 0xf0349,
  'message-text': 0xf0369,
  minus: 0xf0374,
  'minus-box': 0xf0375,
  'open-in-new': 0xf03cc,
  pencil: 0xf03eb,
  'play-circle-outline': 0xf040d,
  plus: 0xf0415,
  share: 0xf0496,
  'view-grid': 0xf0570,
}

export type MaterialIconName = keyof typeof glyphs

const Glyph = createIconSet(glyphs, 'material-community', font)

/** Browsers shrink the icon next to a long text, so that the two overlap. */
const ownWidth = {flexShrink: 0}

/** Hidden from screen readers, which would read the glyph as an unknown character. */
export const MaterialIcon = (props: ComponentProps<typeof Glyph>) =>
  createElement(Glyph, {'aria-hidden': true, ...props, style: [ownWidth, props.style]})

/** React Native Paper imports the icon component as a default export. */
export default MaterialIcon
