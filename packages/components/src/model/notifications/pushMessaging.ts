import {postJson} from '@/model/data/postJson'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import {storage} from '@/model/store/storage/storage'

/** What a push carries. */
export type PushData = Record<string, unknown>

const tokenKey = 'pushToken'
const reconnectDelay = 2000

const askForToken = async (address: string) => {
  const {token} = await postJson(`${address}/push/tokens`, {})
  if (typeof token !== 'string') return ''
  storage.set(tokenKey, token)
  return token
}

let asked: Promise<string> | undefined

/**
 * Real pushes to browsers need their makers' services; beside the local back end they have a line.
 * Who asks at the same time gets the same token: the device is reached where it listens.
 */
export const getPushToken = async (): Promise<string> => {
  const address = emulatedServicesAddress()
  if (!address) return ''
  const known = storage.getString(tokenKey)
  if (known) return known
  asked ??= askForToken(address).finally(() => {
    asked = undefined
  })
  return asked
}

const lines = new Set<WebSocket>()

/** Nothing that is sent to the token arrives any more: the page listens under a new one. */
export const deletePushToken = async (): Promise<void> => {
  storage.remove(tokenKey)
  for (const line of lines) line.close()
}

export const onPushTokenRefresh =
  (_onRefresh: () => void): (() => void) =>
  () =>
    undefined

/** Pushes that arrive while the page is open. */
export const onPush = (listener: (data: PushData) => void): (() => void) => {
  const address = emulatedServicesAddress()
  if (!address) return () => undefined
  let isWanted = true
  let line: WebSocket | undefined
  const connect = async () => {
    const token = await getPushToken().catch(() => '')
    if (!isWanted) return
    if (!token) {
      setTimeout(connect, reconnectDelay)
      return
    }
    line = new WebSocket(`${address.replace(/^http/, 'ws')}/push/line?token=${token}`)
    line.onmessage = ({data}) => listener(JSON.parse(data).data)
    const opened = line
    lines.add(opened)
    line.onclose = () => {
      lines.delete(opened)
      if (isWanted) setTimeout(connect, reconnectDelay)
    }
  }
  void connect()
  return () => {
    isWanted = false
    line?.close()
  }
}

export const onBackgroundPush = (_handle: (data: PushData) => Promise<void>): void => undefined

export const onSystemPress =
  (_listener: (data: PushData) => void): (() => void) =>
  () =>
    undefined

export const readSystemLaunchPress = async (): Promise<PushData | undefined> => undefined
