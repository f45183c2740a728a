import type {ReactNode} from 'react'

export type WindowTurn = {
  /** Wraps the window's content, so that a window in it knows where it stands. */
  carry: (content: ReactNode) => ReactNode
  /** The window around leaves as well: this one goes at once, and they look like one. */
  isHurried: boolean
  /** Whether the system has a window, be it on its way out. */
  isThere: boolean
  /** What to tell the system. */
  isUp: boolean
  onGone?: () => void
  onShown?: () => void
  /** The person has pulled the window away, which the system tells afterwards. */
  onSwiped?: () => void
}

/** A window that comes and goes as it likes. */
export const useOwnTime = (visible: boolean): WindowTurn => ({
  carry: content => content,
  isHurried: false,
  isThere: true,
  isUp: visible,
})
