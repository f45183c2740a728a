import {createContext, useContext} from 'react'

type OpenModal = {
  /** Closes the modal and its parents. */
  close: () => void
  /** False during the opening animation, when fields can't get focus yet. */
  hasOpened: boolean
}

/** The surrounding modal; null on a screen. */
export const ModalContext = createContext<OpenModal | null>(null)

/** Closes all surrounding modals. Needed before opening a screen, which would be hidden behind them. */
export const useCloseModals = () => {
  const modal = useContext(ModalContext)
  return () => modal?.close()
}
