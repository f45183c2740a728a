import {deleteApp, getApp, setLogLevel} from 'firebase/app'
import {startOnFreePorts} from '../../../../emulators/src/startOnFreePorts'
import {authClient, signOut} from './firebaseClients'
import {CleanUpAllSharedListeners} from './Listeners'
import {UseFirebaseEmulators} from './UseFirebaseEmulators'

/** Starts a local back end of this test's own and points the real clients at it. */
export const startTestBackEnd = async () => {
  const {portOffset, stop, world} = await startOnFreePorts()
  Reflect.set(globalThis, 'launchArguments', {emulatorPortOffset: portOffset})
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
