import {addEventListener} from '@react-native-community/netinfo'
import {useEffect, useState} from 'react'

/** Whether the device has a network connection. True until known. */
export const useIsConnected = () => {
  const [isConnected, setIsConnected] = useState(true)
  useEffect(() => addEventListener(state => setIsConnected(state.isConnected ?? false)), [])
  return isConnected
}
