import {addEventListener} from '@react-native-community/netinfo'
import {useEffect, useState} from 'react'

/** Reloads an image that failed to load while the device was offline, once it is online again. */
export const useImageRetry = () => {
  const [tries, setTries] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  useEffect(() => {
    if (!hasFailed) return undefined
    let wasOffline = false
    return addEventListener(({isConnected}) => {
      if (isConnected === false) wasOffline = true
      if (!isConnected || !wasOffline) return
      setHasFailed(false)
      setTries(count => count + 1)
    })
  }, [hasFailed])
  return {noteFailure: () => setHasFailed(true), tries}
}
