import {FirebaseSettings} from '@/config/settings'
import {randomBytes} from '@/model/device/randomBytes'
import {storage} from '@/model/store/storage/storage'
import {postJson} from './postJson'
import {emulatedServicesAddress} from './UseFirebaseEmulators'

const storageKey = 'FirebaseInstallation'

type Installation = {fid: string; isRegistered: boolean}

/** A Firebase installation id: the bits 0111, then 128 random ones, as URL-safe Base64. */
const createInstallationId = () => {
  const [first = 0, ...rest] = randomBytes(17)
  const bytes = [0b0111_0000 | (first & 0b0000_1111), ...rest]
  const text = btoa(String.fromCharCode(...bytes))
  return text.replaceAll('+', '-').replaceAll('/', '_').slice(0, 22)
}

const read = (): Installation | null => {
  try {
    const stored: Installation | null = JSON.parse(storage.getString(storageKey) ?? 'null')
    return typeof stored?.fid === 'string' && stored.fid ? stored : null
  } catch {
    return null
  }
}

const save = (installation: Installation) => storage.set(storageKey, JSON.stringify(installation))

const register = async (fid: string) => {
  const {apiKey, appId, installationsHost, projectId} = FirebaseSettings
  const host = emulatedServicesAddress() ?? installationsHost
  const reply = await postJson(
    `${host}/v1/projects/${projectId}/installations`,
    {appId, authVersion: 'FIS_v2', fid, sdkVersion: 'w:1.0.0'},
    {'x-goog-api-key': apiKey},
  )
  // The service may assign a different id.
  const given = typeof reply.fid === 'string' && reply.fid ? reply.fid : fid
  save({fid: given, isRegistered: true})
}

let registration: Promise<void> | undefined

export const FirebaseInstallations = {
  /**
   * The id is created locally, so it is available offline. It is registered with the service in the
   * background, and again on the next call if that fails.
   */
  getId: async (): Promise<string> => {
    const installation = read() ?? {fid: createInstallationId(), isRegistered: false}
    if (!installation.isRegistered) {
      save(installation)
      registration ??= register(installation.fid)
        .catch(() => {})
        .finally(() => {
          registration = undefined
        })
    }
    return installation.fid
  },
}
