import {createContext, type ReactNode} from 'react'
import {ScreenInViewContext} from './screenInView'

export const AboveScreensContext = createContext(false)

/** For overlays that don't belong to the open screen: shows them above all screens and modals. */
export const AboveScreens = ({children}: {children: ReactNode}) => (
  <ScreenInViewContext value>
    <AboveScreensContext value>{children}</AboveScreensContext>
  </ScreenInViewContext>
)
