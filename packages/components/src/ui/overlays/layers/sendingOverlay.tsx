import {createContext, type ReactNode, useContext, useEffect, useRef, useState} from 'react'
import {SlowSaveDialog} from '@/ui/forms/SlowSaveDialog'

type SurroundingOverlay = {
  dismiss: () => void
  /** Keeps the modal open until the returned function is called. */
  hold: () => () => void
}

const SurroundingOverlayContext = createContext<SurroundingOverlay | null>(null)

/**
 * Keeps the surrounding modal or sheet open while a form is sending, so that no input is lost and errors are
 * seen.
 */
export const useMarkSending = (isSending: boolean) => {
  const hold = useContext(SurroundingOverlayContext)?.hold
  useEffect(() => (isSending ? hold?.() : undefined), [hold, isSending])
}

/** The same as a component, for forms that render their modal themselves. Place it inside the modal. */
export function MarkSending({isSending}: {isSending: boolean}) {
  useMarkSending(isSending)
  return null
}

/** Returns a function that tells whether the user is still in the modal. */
export const useIsStillOpen = () => {
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return () => isOpen.current
}

/**
 * Wraps the function that a form in a modal runs after sending. It is skipped if the user has left, because
 * it might close the next form.
 */
export const useIfStillOpen = (end: () => void) => {
  const isStillOpen = useIsStillOpen()
  return () => {
    if (isStillOpen()) end()
  }
}

/** Closes the surrounding modal or sheet, for a close button in its content. */
export const useDismissOverlay = () => {
  const overlay = useContext(SurroundingOverlayContext)
  return () => overlay?.dismiss()
}

/**
 * For a modal or sheet: `dismiss` closes it, unless a form inside is sending. The form closes it when it has
 * finished, or shows an error. If that takes long, the user may leave.
 */
export const useSendingOverlay = (onDismiss: () => void) => {
  const [count, setCount] = useState(0)
  const [hold] = useState(() => () => {
    setCount(current => current + 1)
    return () => setCount(current => current - 1)
  })
  /** A new object for each attempt to close the modal while sending. */
  const [attempt, setAttempt] = useState<object | null>(null)
  const isSending = count > 0
  if (attempt && !isSending) setAttempt(null)
  const dismiss = () => (isSending ? setAttempt({}) : onDismiss())
  return {
    dismiss,
    isSending,
    /** Wraps the modal's content. */
    wrapContent: (content: ReactNode) => (
      <SurroundingOverlayContext value={{dismiss, hold}}>
        {content}
        {attempt && <SlowSaveDialog attempt={attempt} onLeave={onDismiss} />}
      </SurroundingOverlayContext>
    ),
  }
}
