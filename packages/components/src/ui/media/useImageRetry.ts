import {addEventListener} from '@react-native-community/netinfo'
import {useEffect, useState} from 'react'
import {SECOND} from '@/model/time/durations'

const maxTimedRetries = 3

/**
 * Reloads an image that failed to load: once the device is online again, and a few times after a while, because
 * devices with a weak signal count as online.
 */
export const useImageRetry = () => {
  const [retryCount, setRetryCount] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  useEffect(() => {
    if (!hasFailed) return undefined
    const retry = () => {
      setHasFailed(false)
      setRetryCount(count => count + 1)
    }
    const timer =
      retryCount < maxTimedRetries ? setTimeout(retry, 10 * SECOND * 3 ** retryCount) : undefined
    let wasOffline = false
    const stopListening = addEventListener(({isConnected}) => {
      if (isConnected === false) wasOffline = true
      if (isConnected && wasOffline) retry()
    })
    return () => {
      clearTimeout(timer)
      stopListening()
    }
  }, [hasFailed, retryCount])
  return {handleError: () => setHasFailed(true), retryCount}
}
