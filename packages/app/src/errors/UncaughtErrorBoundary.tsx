import {type ComponentType, type ReactNode, useEffect, useState} from 'react'
import {onUncaughtError} from './onUncaughtError'

type UncaughtErrorBoundaryProps = {children: ReactNode; fallback: ComponentType<{error?: unknown}>}

/** Handles errors outside rendering, such as in timers and event handlers. */
export function UncaughtErrorBoundary({children, fallback: Fallback}: UncaughtErrorBoundaryProps) {
  const [failure, setFailure] = useState<{error: unknown}>()
  useEffect(() => onUncaughtError(error => setFailure({error})), [])
  return failure ? <Fallback error={failure.error} /> : children
}
