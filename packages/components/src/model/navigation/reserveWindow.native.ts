import {Linking} from 'react-native'

/** A phone opens an address at any time. */
export const reserveWindow = (): {close: () => void; show: (address: string) => void} => ({
  close: () => undefined,
  show: address => void Linking.openURL(address).catch(() => undefined),
})
