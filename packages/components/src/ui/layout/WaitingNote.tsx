import {refresh} from '@react-native-community/netinfo'
import {QueryClientContext} from '@tanstack/react-query'
import {use, useEffect, useState} from 'react'
import {useDelayedIndicator} from '../buttons/useDelayedIndicator'
import {RetryNote} from './RetryNote'

/** Milliseconds after which somebody who waits wants to know why. */
const patience = 4000

/** Stands with every waiting look: when the wait grows long it says so, and offers another try. */
export function WaitingNote() {
  const client = use(QueryClientContext)
  const [isLong, setIsLong] = useState(false)
  const [isTrying, setIsTrying] = useState(false)
  const isBusy = useDelayedIndicator(isTrying, {minimumDelayMs: 0})
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), patience)
    return () => clearTimeout(timer)
  }, [])
  if (!isLong) return null

  const tryAgain = async () => {
    setIsTrying(true)
    // What the database delivers comes by itself as soon as there is a line.
    void client?.refetchQueries({predicate: ({state}) => state.data === undefined, type: 'active'})
    await refresh().catch(() => undefined)
    setIsTrying(false)
  }
  return <RetryNote isBusy={isBusy} isWaiting onRetry={tryAgain} />
}
