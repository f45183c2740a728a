import {createContext, useContext, useEffect, useLayoutEffect, useState} from 'react'
import {Platform} from 'react-native'
import {useUnqueuedModal, type ModalState} from './useUnqueuedModal'
import {createQueuedModal, type QueuedModal} from './modalQueue'

const ParentModalContext = createContext<QueuedModal | undefined>(undefined)

const useQueuedModal = (visible: boolean): ModalState => {
  const parent = useContext(ParentModalContext)
  const [phase, setPhase] = useState<QueuedModal['phase']>('hidden')
  const [queuedModal] = useState(() => createQueuedModal(setPhase, parent))
  useLayoutEffect(() => queuedModal.setVisible(visible), [queuedModal, visible])
  useEffect(() => queuedModal.unmount, [queuedModal])
  return {
    wrapContent: content => <ParentModalContext value={queuedModal}>{content}</ParentModalContext>,
    skipsAnimation: phase === 'closing' && parent?.isVisible() === false,
    isMounted: phase !== 'hidden',
    isNativeVisible: phase === 'opening' || phase === 'open',
    onDismissed: queuedModal.handleDismissed,
    onShown: queuedModal.handleShown,
    onSwiped: queuedModal.handleSwiped,
  }
}

/** Decides when a modal may open and close. Only iOS needs to wait for other modals. */
export const useModalQueue = Platform.OS === 'ios' ? useQueuedModal : useUnqueuedModal
