import {addEventListener} from '@react-native-community/netinfo'
import {useEffect, useState} from 'react'

/** Whether the device is on a network; until it says no, it counts as being on one. */
export const useIsConnected = () => {
  const [isConnected, setIsConnected] = useState(true)
  useEffect(() => addEventListener(state => setIsConnected(state.isConnected ?? false)), [])
  return isConnected
}
