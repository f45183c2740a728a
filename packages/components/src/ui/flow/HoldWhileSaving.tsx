import {type ReactNode, useContext, useState} from 'react'
import {SlowSaveDialog} from '@/ui/forms/SlowSaveDialog'
import {GandroContext} from './GandroContext'

/**
 * Keeps the user in a step while it is saving: Back and Close wait for the response. During a slow save, they
 * open a dialog that asks for confirmation.
 */
export function HoldWhileSaving({children, isSaving}: {children: ReactNode; isSaving: boolean}) {
  const flow = useContext(GandroContext)
  /** A new object each time the user tries to leave during a save. */
  const [attempt, setAttempt] = useState<{leave: () => void} | null>(null)
  if (attempt && !isSaving) setAttempt(null)
  const heldFlow = {
    ...flow,
    onBack: () => setAttempt({leave: flow.onBack}),
    onDismiss: () => setAttempt({leave: () => flow.onDismiss(false)}),
  }
  const leave = () => {
    setAttempt(null)
    attempt?.leave()
  }
  return (
    <GandroContext value={isSaving ? heldFlow : flow}>
      {children}
      {attempt && <SlowSaveDialog attempt={attempt} onLeave={leave} />}
    </GandroContext>
  )
}
