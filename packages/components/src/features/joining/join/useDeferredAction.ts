import {useEffect, useEffectEvent} from 'react'

type DeferredAction = {
  /** Called instead of `run` if the action isn't ready in time. */
  onTimeout: () => void
  isPending: boolean
  isReady: boolean
  /** Milliseconds */
  timeout: number
  run: () => void
}

/** Runs a pending action as soon as it is ready, or calls `onTimeout`. */
export const useDeferredAction = ({
  onTimeout,
  isPending,
  isReady,
  timeout,
  run,
}: DeferredAction) => {
  const finish = useEffectEvent(() => (isReady ? run() : onTimeout()))
  useEffect(() => {
    if (!isPending) return undefined
    const timer = setTimeout(() => finish(), isReady ? 0 : timeout)
    return () => clearTimeout(timer)
  }, [isPending, isReady, timeout])
}
