import {createContext, useContext, useEffect, useLayoutEffect, useState} from 'react'
import {Platform} from 'react-native'
import {useUnqueuedModal, type ModalState} from './useUnqueuedModal'
import {createQueuedModal, type QueuedModal} from './modalQueue'

const ParentModalContext = createContext<QueuedModal | undefined>(undefined)

const useTurn = (visible: boolean): ModalState => {
  const outer = useContext(ParentModalContext)
  const [phase, setPhase] = useState<QueuedModal['phase']>('hidden')
  const [own] = useState(() => createQueuedModal(setPhase, outer))
  useLayoutEffect(() => own.want(visible), [own, visible])
  useEffect(() => own.leave, [own])
  return {
    carry: content => <ParentModalContext value={own}>{content}</ParentModalContext>,
    isHurried: phase === 'closing' && outer?.isWanted() === false,
    isThere: phase !== 'hidden',
    isUp: phase === 'opening' || phase === 'open',
    onGone: own.noteGone,
    onShown: own.noteShown,
    onSwiped: own.noteSwiped,
  }
}

/** Decides when a modal may open and close. Only iOS needs to wait for other modals. */
export const useModalQueue = Platform.OS === 'ios' ? useTurn : useUnqueuedModal
