import {createContext, type ReactNode, useCallback, useContext, useState} from 'react'
import {FullScreenToast, type ToastOptions} from './FullScreenToast'
import {isToldByPrompt} from './isShownByUpdatePrompt'
import {useIsNeeded} from './layers/useHasOpened'

const FullScreenToastContext = createContext<(options: ToastOptions) => void>(() => undefined)

/** Returns the nearest provider's function to show a toast. */
export const useFullScreenToast = () => useContext(FullScreenToastContext)

type Toast = ToastOptions & {visible: boolean}

export function FullScreenToastContextProvider({children}: {children: ReactNode}) {
  const [toast, setToast] = useState<Toast>({text: '', visible: false})
  const show = useCallback((options: ToastOptions) => {
    if (!isToldByPrompt(options.text)) setToast({...options, visible: true})
  }, [])
  const dismiss = useCallback(() => {
    setToast(shown => ({...shown, visible: false}))
    toast.onDismiss?.()
  }, [toast])

  const isNeeded = useIsNeeded(toast.visible)

  return (
    <FullScreenToastContext value={show}>
      {children}
      {isNeeded && <FullScreenToast {...toast} onDismiss={dismiss} />}
    </FullScreenToastContext>
  )
}
