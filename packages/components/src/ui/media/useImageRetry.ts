import {addEventListener} from '@react-native-community/netinfo'
import {useEffect, useState} from 'react'
import {SECOND} from '@/model/time/durations'

const maxTimedRetries = 3

/**
 * Reloads an image that failed to load: once the device is online again, and a few times after a while, because
 * devices with a weak signal count as online.
 */
export const useImageRetry = (uri: string) => {
  const [image, setImage] = useState({hasFailed: false, retryCount: 0, uri})
  // Lists reuse the component for other images.
  if (image.uri !== uri) setImage({hasFailed: false, retryCount: 0, uri})
  const {hasFailed, retryCount} = image
  useEffect(() => {
    if (!hasFailed) return undefined
    const retry = () => setImage({hasFailed: false, retryCount: retryCount + 1, uri})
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
  }, [hasFailed, retryCount, uri])
  return {
    handleError: () =>
      setImage(current => (current.uri === uri ? {...current, hasFailed: true} : current)),
    retryCount,
  }
}
