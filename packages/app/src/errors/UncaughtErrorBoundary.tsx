import {type ComponentType, type ReactNode, useEffect, useState} from 'react'
import {onUncaughtError} from './onUncaughtError'

type UncaughtErrorBoundaryProps = {children: ReactNode; fallback: ComponentType<{error?: unknown}>}

/** Hears of what was thrown outside drawing: in timers and in answers to presses. */
export function UncaughtErrorBoundary({children, fallback: Fallback}: UncaughtErrorBoundaryProps) {
  const [failure, setFailure] = useState<{error: unknown}>()
  useEffect(() => onUncaughtError(error => setFailure({error})), [])
  return failure ? <Fallback error={failure.error} /> : children
}
