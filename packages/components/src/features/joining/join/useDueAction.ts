import {useEffect, useEffectEvent} from 'react'

type DueAction = {
  /** Called in place of `run` when what decides it has not arrived in time. */
  giveUp: () => void
  isDue: boolean
  isReady: boolean
  /** Milliseconds */
  patience: number
  run: () => void
}

/** Runs what is due once it may run, or gives it up. */
export const useDueAction = ({giveUp, isDue, isReady, patience, run}: DueAction) => {
  const end = useEffectEvent(() => (isReady ? run() : giveUp()))
  useEffect(() => {
    if (!isDue) return undefined
    const timer = setTimeout(() => end(), isReady ? 0 : patience)
    return () => clearTimeout(timer)
  }, [isDue, isReady, patience])
}
