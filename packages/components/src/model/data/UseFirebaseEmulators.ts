import {readLaunchArguments} from '@/config/readLaunchArguments'
import {BuildSettings, ImageCdn} from '@/config/settings'
import type {EmulatorPorts} from './clientTypes'
import {connectEmulators, reachableHost, initializeFirebase} from './firebaseClients'

let functionsAddress: string | undefined

/** The usual ports. Back ends that run beside each other shift them all by one number. */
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
 * Points the clients at a back end on the given host. Call it before any other use of the clients,
 * which can't move once they are connected; a second call changes nothing.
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

/** Where the local back end also answers for services without a client; absent outside it. */
export const emulatedServicesAddress = () => functionsAddress
