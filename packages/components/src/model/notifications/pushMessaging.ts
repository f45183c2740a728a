import {postJson} from '@/model/data/postJson'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import {storage} from '@/model/store/storage/storage'

/** The data of a push. */
export type PushData = Record<string, unknown>

const tokenKey = 'pushToken'
const reconnectDelay = 2000

const requestToken = async (address: string) => {
  const {token} = await postJson(`${address}/push/tokens`, {})
  if (typeof token !== 'string') return ''
  storage.set(tokenKey, token)
  return token
}

let pendingToken: Promise<string> | undefined

/**
 * Web push needs the browser vendors' services. With the local emulators, pushes arrive through a
 * WebSocket instead. Concurrent calls share one token.
 */
export const getPushToken = async (): Promise<string> => {
  const address = emulatedServicesAddress()
  if (!address) return ''
  const storedToken = storage.getString(tokenKey)
  if (storedToken) return storedToken
  pendingToken ??= requestToken(address).finally(() => {
    pendingToken = undefined
  })
  return pendingToken
}

const sockets = new Set<WebSocket>()

/** Stops all pushes to the current token. Open listeners reconnect with a new one. */
export const deletePushToken = async (): Promise<void> => {
  storage.remove(tokenKey)
  for (const socket of sockets) socket.close()
}

export const onPushTokenRefresh =
  (_onRefresh: () => void): (() => void) =>
  () =>
    undefined

/** Reports pushes that arrive while the page is open. */
export const onPush = (listener: (data: PushData) => void): (() => void) => {
  const address = emulatedServicesAddress()
  if (!address) return () => undefined
  let isSubscribed = true
  let socket: WebSocket | undefined
  const connect = async () => {
    const token = await getPushToken().catch(() => '')
    if (!isSubscribed) return
    if (!token) {
      setTimeout(connect, reconnectDelay)
      return
    }
    socket = new WebSocket(`${address.replace(/^http/, 'ws')}/push/line?token=${token}`)
    socket.onmessage = ({data}) => listener(JSON.parse(data).data)
    const openedSocket = socket
    sockets.add(openedSocket)
    socket.onclose = () => {
      sockets.delete(openedSocket)
      if (isSubscribed) setTimeout(connect, reconnectDelay)
    }
  }
  void connect()
  return () => {
    isSubscribed = false
    socket?.close()
  }
}

export const onBackgroundPush = (_handle: (data: PushData) => Promise<void>): void => undefined

export const onSystemPress =
  (_listener: (data: PushData) => void): (() => void) =>
  () =>
    undefined

export const readSystemLaunchPress = async (): Promise<PushData | undefined> => undefined
