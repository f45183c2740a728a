import {createContext, useContext, useEffect, useLayoutEffect, useState} from 'react'
import {Platform} from 'react-native'
import {useOwnTime, type WindowTurn} from './useUnqueuedModal'
import {createStagedWindow, type StagedWindow} from './modalQueue'

const OuterWindow = createContext<StagedWindow | undefined>(undefined)

const useTurn = (visible: boolean): WindowTurn => {
  const outer = useContext(OuterWindow)
  const [phase, setPhase] = useState<StagedWindow['phase']>('hidden')
  const [own] = useState(() => createStagedWindow(setPhase, outer))
  useLayoutEffect(() => own.want(visible), [own, visible])
  useEffect(() => own.leave, [own])
  return {
    carry: content => <OuterWindow value={own}>{content}</OuterWindow>,
    isHurried: phase === 'closing' && outer?.isWanted() === false,
    isThere: phase !== 'hidden',
    isUp: phase === 'opening' || phase === 'open',
    onGone: own.noteGone,
    onShown: own.noteShown,
    onSwiped: own.noteSwiped,
  }
}

/** Decides when a modal may open and close. Only iOS needs to wait for other modals. */
export const useWindowTurn = Platform.OS === 'ios' ? useTurn : useOwnTime
