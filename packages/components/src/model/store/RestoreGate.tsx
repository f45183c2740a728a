import {type ReactNode, useEffect, useState} from 'react'
import type {Persistor} from './store'

type RestoreGateProps = {children: ReactNode; onBeforeLift?: () => void; persistor: Persistor}

/** Renders its children once the persisted state is restored. */
export function RestoreGate({children, onBeforeLift, persistor}: RestoreGateProps) {
  const [isLifted, setIsLifted] = useState(false)

  useEffect(() => {
    if (isLifted) return
    const lift = () => {
      if (!persistor.isRestored()) return
      onBeforeLift?.()
      setIsLifted(true)
    }
    lift()
    return persistor.subscribe(lift)
  }, [isLifted, onBeforeLift, persistor])

  return isLifted ? <>{children}</> : null
}
