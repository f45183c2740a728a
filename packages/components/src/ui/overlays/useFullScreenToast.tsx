import {createContext, type ReactNode, useCallback, useContext, useState} from 'react'
import {FullScreenToast, type ToastOptions} from './FullScreenToast'
import {isShownByUpdatePrompt} from './isShownByUpdatePrompt'
import {useHasOpened} from './layers/useHasOpened'

const FullScreenToastContext = createContext<(options: ToastOptions) => void>(() => undefined)

/** Returns the nearest provider's function to show a toast. */
export const useFullScreenToast = () => useContext(FullScreenToastContext)

type Toast = ToastOptions & {visible: boolean}

export function FullScreenToastContextProvider({children}: {children: ReactNode}) {
  const [toast, setToast] = useState<Toast>({text: '', visible: false})
  const show = useCallback((options: ToastOptions) => {
    if (!isShownByUpdatePrompt(options.text)) setToast({...options, visible: true})
  }, [])
  const dismiss = useCallback(() => {
    setToast(shown => ({...shown, visible: false}))
    toast.onDismiss?.()
  }, [toast])

  const hasOpened = useHasOpened(toast.visible)

  return (
    <FullScreenToastContext value={show}>
      {children}
      {hasOpened && <FullScreenToast {...toast} onDismiss={dismiss} />}
    </FullScreenToastContext>
  )
}
