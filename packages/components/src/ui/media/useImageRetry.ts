import {addEventListener} from '@react-native-community/netinfo'
import {useEffect, useState} from 'react'

/** Reloads an image that failed to load while the device was offline, once it is online again. */
export const useImageRetry = () => {
  const [retryCount, setRetryCount] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  useEffect(() => {
    if (!hasFailed) return undefined
    let wasOffline = false
    return addEventListener(({isConnected}) => {
      if (isConnected === false) wasOffline = true
      if (!isConnected || !wasOffline) return
      setHasFailed(false)
      setRetryCount(count => count + 1)
    })
  }, [hasFailed])
  return {handleError: () => setHasFailed(true), retryCount}
}
