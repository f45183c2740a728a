import type {ReactNode} from 'react'

export type ModalState = {
  /** Wraps the modal's content, so that modals inside it know their parent. */
  wrapContent: (content: ReactNode) => ReactNode
  /** The parent modal is closing too, so this one skips its animation. */
  skipsAnimation: boolean
  /** Whether the native modal exists, including during its closing animation. */
  isMounted: boolean
  /** Value for the native modal's `visible`. */
  isNativeVisible: boolean
  onDismissed?: () => void
  onShown?: () => void
  /** Called when the user has swiped the modal away. iOS reports this after the fact. */
  onSwiped?: () => void
}

/** Opens and closes immediately. */
export const useUnqueuedModal = (visible: boolean): ModalState => ({
  wrapContent: content => content,
  skipsAnimation: false,
  isMounted: true,
  isNativeVisible: visible,
})
