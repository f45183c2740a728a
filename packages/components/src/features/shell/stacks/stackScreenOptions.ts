import {Platform} from 'react-native'
import type {ZorviConfig} from '@/config/ZorviConfig'
import {defaultStatusBar} from '@/ui/layout/header/statusBar'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'

/** Options of all stacks. Screens render their own headers. */
export const StackScreenOptions = ({ANIMATIONS_DISABLED}: ZorviConfig) => ({
  animation:
    ANIMATIONS_DISABLED || Motion.isReduced() ? ('none' as const) : ('ios_from_right' as const),
  gestureEnabled: true,
  headerShown: false,
  ...defaultStatusBar,
  // On the web, React Navigation sets `display: none` on screens behind an opaque one, so they lose
  // their size.
  ...(Platform.OS === 'web' && {
    contentStyle: {backgroundColor: NewPalette.bg},
    presentation: 'transparentModal' as const,
  }),
})
