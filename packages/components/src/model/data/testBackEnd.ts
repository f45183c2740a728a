import {deleteApp, getApp, setLogLevel} from 'firebase/app'
import {startOnFreePorts} from '@emulators/startOnFreePorts'
import {samplePeople} from '@emulators/samples/samplePeople'
import {CleanUpAllSharedListeners} from './database/Listeners'
import {authClient, signInWithEmailAndPassword, signOut} from './firebaseClients'
import {UseFirebaseEmulators} from './UseFirebaseEmulators'

/** Starts a separate local back end and connects the real Firebase clients to it. */
export const startTestBackEnd = async () => {
  const {portOffset, stop, world} = await startOnFreePorts()
  Reflect.set(globalThis, 'launchArguments', {emulatorPortOffset: portOffset})
  setLogLevel('silent')
  UseFirebaseEmulators('localhost')
  return {
    stop: async () => {
      CleanUpAllSharedListeners()
      // While signed in, the client has a timer running for the next token.
      await signOut(authClient())
      await deleteApp(getApp())
      await stop()
    },
    world,
  }
}

export const signInLeader = () =>
  signInWithEmailAndPassword(authClient(), samplePeople.leader.email, samplePeople.leader.password)

/** Waits until a condition is true, for example until a listener has received data. */
export const until = async (isTrue: () => unknown) => {
  const deadline = Date.now() + 10_000
  while (!isTrue()) {
    if (Date.now() > deadline) throw new Error(`Timed out waiting for ${isTrue}`)
    await new Promise(resolve => setTimeout(resolve, 10))
  }
}
