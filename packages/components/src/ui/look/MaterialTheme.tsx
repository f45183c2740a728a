import type {ReactNode} from 'react'
import {ThemeProvider} from 'react-native-paper'
import {ZorviTheme} from './theme'

/**
 * The colours of the material kit's controls. Ours that are made of one bring them along: the kit
 * takes long to load, and the first screen shows none.
 */
export const MaterialTheme = ({children}: {children: ReactNode}) => (
  <ThemeProvider theme={ZorviTheme}>{children}</ThemeProvider>
)
