import {Linking} from 'react-native'

/** Phones can open a URL at any time, so nothing is reserved. */
export const reserveWindow = (): {close: () => void; show: (address: string) => void} => ({
  close: () => undefined,
  show: address => void Linking.openURL(address).catch(() => undefined),
})
