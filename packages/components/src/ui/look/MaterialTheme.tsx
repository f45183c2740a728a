import type {ReactNode} from 'react'
import {ThemeProvider} from 'react-native-paper'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {Motion} from './Motion'
import {ZorviTheme} from './theme'

const stillTheme = {...ZorviTheme, animation: {...ZorviTheme.animation, scale: 0}}

/**
 * The colours of the material kit's controls. Ours that are made of one bring them along: the kit
 * takes long to load, and the first screen shows none.
 */
export function MaterialTheme({children}: {children: ReactNode}) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  return (
    <ThemeProvider theme={ANIMATIONS_DISABLED || Motion.isReduced() ? stillTheme : ZorviTheme}>
      {children}
    </ThemeProvider>
  )
}
