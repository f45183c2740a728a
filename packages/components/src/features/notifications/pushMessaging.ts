import {postJson} from '../data/postJson'
import {emulatedServicesAddress} from '../data/UseFirebaseEmulators'

/** A browser gets no pushes; against the local back end it holds a token all the same. */
export const getPushToken = async (): Promise<string> => {
  const address = emulatedServicesAddress()
  if (!address) return ''
  const {token} = await postJson(`${address}/push/tokens`, {})
  return typeof token === 'string' ? token : ''
}

export const onPushTokenRefresh =
  (_onRefresh: () => void): (() => void) =>
  () =>
    undefined
