import {deleteApp, getApp, setLogLevel} from 'firebase/app'
import {startOnFreePorts} from '@emulators/startOnFreePorts'
import {samplePeople} from '@emulators/samples/samplePeople'
import {CleanUpAllSharedListeners} from './database/Listeners'
import {authClient, signInWithEmailAndPassword, signOut} from './firebaseClients'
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

export const signInLeader = () =>
  signInWithEmailAndPassword(authClient(), samplePeople.leader.email, samplePeople.leader.password)

/** Waits for what a listener brings. */
export const until = async (isTrue: () => unknown) => {
  const deadline = Date.now() + 10_000
  while (!isTrue()) {
    if (Date.now() > deadline) throw new Error(`Waited in vain for ${isTrue}`)
    await new Promise(resolve => setTimeout(resolve, 10))
  }
}
