import type {ReactNode} from 'react'
import {ThemeProvider} from 'react-native-paper'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {Motion} from './Motion'
import {ZorviTheme} from './theme'

const themeWithoutAnimations = {...ZorviTheme, animation: {...ZorviTheme.animation, scale: 0}}

/**
 * React Native Paper's theme. Each component that uses Paper wraps itself in it, so that Paper isn't loaded
 * for the first screen, which needs none of it.
 */
export function MaterialTheme({children}: {children: ReactNode}) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  return (
    <ThemeProvider
      theme={ANIMATIONS_DISABLED || Motion.isReduced() ? themeWithoutAnimations : ZorviTheme}
    >
      {children}
    </ThemeProvider>
  )
}
