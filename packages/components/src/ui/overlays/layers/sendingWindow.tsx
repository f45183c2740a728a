import {createContext, type ReactNode, useContext, useEffect, useRef, useState} from 'react'
import {SlowSaveQuestion} from '@/ui/forms/SlowSaveQuestion'

type WindowAround = {
  dismiss: () => void
  /** Keeps the window open until the function that it answers is called. */
  hold: () => () => void
}

const WindowAroundContext = createContext<WindowAround | null>(null)

/**
 * For a form that is being sent: the window or sheet around stays until the answer is there, so that
 * nothing that was typed is lost and no refusal comes where nobody reads it.
 */
export const useSendingMark = (isSending: boolean) => {
  const hold = useContext(WindowAroundContext)?.hold
  useEffect(() => (isSending ? hold?.() : undefined), [hold, isSending])
}

/** The same for a form that draws its window itself: stands among the window's content. */
export function SendingMark({isSending}: {isSending: boolean}) {
  useSendingMark(isSending)
  return null
}

/**
 * What a form in a window does once it is sent: nothing for those who have left without the answer.
 * By now they may be typing into the next one.
 */
export const useFormEnd = (end: () => void) => {
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return () => {
    if (isOpen.current) end()
  }
}

/** For an X that stands among the content of its window or sheet. */
export const useDismissWindow = () => {
  const windowAround = useContext(WindowAroundContext)
  return () => windowAround?.dismiss()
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
  const dismiss = () => (isSending ? setWay({}) : onDismiss())
  return {
    dismiss,
    isSending,
    /** Puts the window's content in. */
    withForms: (content: ReactNode) => (
      <WindowAroundContext value={{dismiss, hold}}>
        {content}
        {way && <SlowSaveQuestion onLeave={onDismiss} way={way} />}
      </WindowAroundContext>
    ),
  }
}
