import {MD3LightTheme} from 'react-native-paper/lib/module/styles/themes/v3/LightTheme'
import {NewPalette} from './palette'
import {StyleConstants} from './styleConstants'
import {withOpacity} from './withOpacity'

/**
 * Theme for React Native Paper. Paper's `primary` is our secondary colour, so its controls are violet. `dark`
 * stays false, since the palette already contains the dark colours.
 */
export const ZorviTheme = {
  ...MD3LightTheme,
  animation: {...MD3LightTheme.animation, scale: 1},
  colors: {
    ...MD3LightTheme.colors,
    accent: NewPalette.secondary.base,
    backdrop: withOpacity(NewPalette.fg, 0.5),
    background: NewPalette.bg,
    disabled: withOpacity(NewPalette.fg, 0.26),
    error: NewPalette.error.base,
    notification: 'rgb(255, 192, 203)',
    onBackground: NewPalette.fg,
    onSurface: NewPalette.fg,
    onSurfaceDisabled: withOpacity(NewPalette.fg, 0.38),
    onSurfaceVariant: NewPalette.grey[950],
    placeholder: withOpacity(NewPalette.fg, 0.54),
    primary: NewPalette.secondary.base,
    secondary: NewPalette.primary.base,
    surface: NewPalette.bg,
    text: NewPalette.fg,
  },
  dark: false,
  roundness: StyleConstants.ROUNDNESS,
}
