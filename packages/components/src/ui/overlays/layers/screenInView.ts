import {createContext, useContext} from 'react'

/** Whether the surrounding screen is focused. True outside of screens. */
export const ScreenInViewContext = createContext(true)

/**
 * Whether an overlay is visible. If another screen opens, for example when the user presses a notification, an
 * overlay with `closesWithScreen` closes, and reopens with its own screen. Others stay in front of the new screen:
 * they contain input, or something that the user has to answer first.
 */
export const useIsOverlayVisible = (isRequested: boolean, closesWithScreen: boolean) => {
  const isInView = useContext(ScreenInViewContext)
  return isRequested && (isInView || !closesWithScreen)
}
