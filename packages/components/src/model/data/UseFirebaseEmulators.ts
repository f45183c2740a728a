import {readLaunchArguments} from '@/config/readLaunchArguments'
import {BuildSettings, ImageCdn} from '@/config/settings'
import type {EmulatorPorts} from './clientTypes'
import {connectEmulators, reachableHost, initializeFirebase} from './firebaseClients'

let functionsAddress: string | undefined

/** The default ports. Back ends that run in parallel shift all of them by the same offset. */
const emulatorPorts = (): EmulatorPorts => {
  const {emulatorPortOffset = BuildSettings.EMULATOR_PORT_OFFSET} = readLaunchArguments() ?? {}
  const offset = Number(emulatorPortOffset) || 0
  return {
    auth: 9099 + offset,
    database: 9000 + offset,
    functions: 5001 + offset,
    storage: 9199 + offset,
  }
}

/**
 * Connects the Firebase clients to a back end on the given host. Call it before any other use of the clients,
 * which can't be redirected once they are connected. Further calls do nothing.
 */
export const UseFirebaseEmulators = (host: string) => {
  if (functionsAddress) return
  const ports = emulatorPorts()
  functionsAddress = `http://${reachableHost(host)}:${ports.functions}`
  const storage = `http://${reachableHost(host)}:${ports.storage}`
  Object.assign(ImageCdn, {
    downloadCdn: `${storage}/cdn/v0/`,
    prefix: `${storage}/cdn/`,
    storageDownload: `${storage}/v0/`,
  })
  initializeFirebase()
  connectEmulators(host, ports)
}

/**
 * URL of the local back end, which also fakes services without a Firebase emulator, such as short links.
 * Undefined in production.
 */
export const emulatedServicesAddress = () => functionsAddress
