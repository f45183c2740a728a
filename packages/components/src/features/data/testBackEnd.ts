import {deleteApp, getApp, setLogLevel} from 'firebase/app'
import {startEmulators} from '../../../../emulators/src/startEmulators'
import {authClient, signOut} from './firebaseClients'
import {CleanUpAllSharedListeners} from './Listeners'
import {UseFirebaseEmulators} from './UseFirebaseEmulators'

/** Starts a local back end of this test's own and points the real clients at it. */
export const startTestBackEnd = async () => {
  // Test processes run beside each other; this spacing keeps any two services apart.
  const portOffset = 1000 + (process.pid % 100) * 250
  Reflect.set(globalThis, 'launchArguments', {emulatorPortOffset: portOffset})
  const {stop, world} = await startEmulators({portOffset})
  setLogLevel('silent')
  UseFirebaseEmulators('localhost')
  return {
    stop: async () => {
      CleanUpAllSharedListeners()
      // A signed-in client keeps a timer for its next token.
      await signOut(authClient())
      await deleteApp(getApp())
      await stop()
    },
    world,
  }
}
