import {createContext, useContext} from 'react'

type OpenWindow = {
  /** Closes the window, and those from which it was opened. */
  close: () => void
  /** False while it is still on its way in: no field in it can take the focus yet. */
  hasArrived: boolean
}

/** The window around; null on a screen. */
export const WindowContext = createContext<OpenWindow | null>(null)

/** For whatever leads to a screen: it would open behind the windows. */
export const useCloseWindows = () => {
  const openWindow = useContext(WindowContext)
  return () => openWindow?.close()
}
