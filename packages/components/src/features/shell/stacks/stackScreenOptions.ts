import {Platform} from 'react-native'
import type {ZorviConfig} from '@/config/ZorviConfig'
import {usualStatusBar} from '@/ui/layout/header/statusBar'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'

/** What every stack of the app shares: screens draw their own bars. */
export const StackScreenOptions = ({ANIMATIONS_DISABLED}: ZorviConfig) => ({
  animation:
    ANIMATIONS_DISABLED || Motion.isReduced() ? ('none' as const) : ('ios_from_right' as const),
  gestureEnabled: true,
  headerShown: false,
  ...usualStatusBar,
  // A browser takes away the size of what lies behind an opaque screen.
  ...(Platform.OS === 'web' && {
    contentStyle: {backgroundColor: NewPalette.bg},
    presentation: 'transparentModal' as const,
  }),
})
