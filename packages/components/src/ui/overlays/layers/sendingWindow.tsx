import {createContext, type ReactNode, useContext, useEffect, useState} from 'react'
import {SlowSaveQuestion} from '@/ui/forms/SlowSaveQuestion'

/** Keeps the window around open until the function that it answers is called. */
const HoldWindowContext = createContext<(() => () => void) | null>(null)

/**
 * For a form that is being sent: the window or sheet around stays until the answer is there, so that
 * nothing that was typed is lost and no refusal comes where nobody reads it.
 */
export const useSendingMark = (isSending: boolean) => {
  const hold = useContext(HoldWindowContext)
  useEffect(() => (isSending ? hold?.() : undefined), [hold, isSending])
}

/**
 * For a window or sheet: `dismiss` closes it, unless a form in it is being sent. That one closes it by
 * itself, or tells why not; where it takes long, one may leave without the answer.
 */
export const useSendingWindow = (onDismiss: () => void) => {
  const [count, setCount] = useState(0)
  const [hold] = useState(() => () => {
    setCount(current => current + 1)
    return () => setCount(current => current - 1)
  })
  /** Another one each time that the person tries to close the window meanwhile. */
  const [way, setWay] = useState<object | null>(null)
  const isSending = count > 0
  if (way && !isSending) setWay(null)
  return {
    dismiss: () => (isSending ? setWay({}) : onDismiss()),
    isSending,
    /** Puts the window's content in. */
    withForms: (content: ReactNode) => (
      <HoldWindowContext value={hold}>
        {content}
        {way && <SlowSaveQuestion onLeave={onDismiss} way={way} />}
      </HoldWindowContext>
    ),
  }
}
